// To the page, the canvas is just a picture. On this machine, tests and developers can find objects on it by their
// layout names: findOnCanvas('drawer/closeButton') returns [{x, y, takesPress, text}], in the page's units.
mergeInto(LibraryManager.library, {
  InstallFindOnCanvas__deps: ['free'],
  InstallFindOnCanvas: function() {
    if (!['127.0.0.1', 'localhost'].includes(location.hostname)) return;
    window.findOnCanvas = path => {
      const canvasBox = Module.canvas.getBoundingClientRect();
      const name = stringToNewUTF8(path);
      const found = _FindOnCanvasAsJson(name, canvasBox.width, canvasBox.height);
      const json = UTF8ToString(found);
      _free(name);
      _free(found);
      return JSON.parse(json).map(({x, y, takesPress, ...rest}) => {
        const position = {x: x + canvasBox.left, y: y + canvasBox.top};
        // The page may have put something on top of the canvas.
        const isReachable = takesPress && document.elementFromPoint(position.x, position.y) === Module.canvas;
        return {...position, takesPress: isReachable, ...rest};
      });
    };
  },
});
