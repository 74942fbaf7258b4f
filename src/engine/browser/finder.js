// To the page, the canvas is just a picture. On this machine, tests and developers can find objects on it by their
// layout names: findOnCanvas('drawer/closeButton') returns [{x, y, takesPress, text}], in the page's units.
mergeInto(LibraryManager.library, {
  InstallFindOnCanvas__deps: ['free'],
  InstallFindOnCanvas: function() {
    if (!['127.0.0.1', 'localhost'].includes(location.hostname)) return;
    window.findOnCanvas = path => {
      const box = Module.canvas.getBoundingClientRect(), name = stringToNewUTF8(path);
      const found = _FindOnCanvasAsJson(name, box.width, box.height), text = UTF8ToString(found);
      _free(name);
      _free(found);
      return JSON.parse(text).map(({x, y, takesPress, ...rest}) => {
        const at = {x: x + box.left, y: y + box.top};
        // The page may have put something on top of the canvas.
        return {...at, takesPress: takesPress && document.elementFromPoint(at.x, at.y) === Module.canvas, ...rest};
      });
    };
  },
});
