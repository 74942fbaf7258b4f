// The device's keyboard: see DeviceKeyboard.cpp.
mergeInto(LibraryManager.library, {
  $Typing__deps: ['malloc', 'free'],
  $Typing__postset: 'addOnPreRun(() => Typing.prepare());',
  $Typing: {
    // Something for the backspace key to delete: phones tell of no key, but of the text that has changed.
    filler: '..',

    prepare: () => {
      const field = Typing.field = document.createElement('input');
      Object.assign(field, {autocomplete: 'off', autocapitalize: 'off', spellcheck: false, tabIndex: -1});
      // Smaller letters would make an iPad zoom in.
      field.style.cssText = 'position:fixed;opacity:0;border:0;padding:0;font-size:16px;pointer-events:none;display:none';
      field.setAttribute('autocorrect', 'off');
      document.body.append(field);
      Module.canvas.addEventListener('touchend', Typing.tapped);
      field.addEventListener('input', Typing.changed);
      field.addEventListener('blur', () => Typing.close(true));
      for (const kind of ['keydown', 'keypress', 'keyup']) field.addEventListener(kind, event => {
        if (kind === 'keydown' && event.key === 'Enter') _FieldKey(13);
        // What changes the text is told by the text. The program hears the others itself.
        if (event.key.length === 1 || !/^(Tab|Escape|Arrow|Home|End|Shift)/.test(event.key)) event.stopPropagation();
      });
    },

    tapped: event => {
      const finger = event.changedTouches[0], found = _malloc(24);
      if (_FindField(finger.clientX, finger.clientY, innerWidth, innerHeight, found)) Typing.open(found >> 2);
      _free(found);
    },

    open: at => {
      const field = Typing.field, [left, top, width, height] = HEAPF32.subarray(at, at + 4);
      Object.assign(field.style, {left: left + 'px', top: top + 'px', width: width + 'px', height: height + 'px'});
      field.style.display = 'block';
      field.inputMode = ['text', 'email', 'numeric'][HEAP32[at + 4]];
      field.type = HEAP32[at + 5] ? 'password' : 'text';
      Typing.fill();
      field.focus();
      // The program's own field gets the tap in its next turn, and may hand it on to another.
      clearInterval(Typing.watch);
      let patience = 5;
      Typing.watch = setInterval(() => {
        patience = _IsTyping() ? 2 : patience - 1;
        if (patience < 0) Typing.close(false);
      }, 100);
    },

    close: isByChild => {
      if (Typing.field.style.display === 'none') return;
      clearInterval(Typing.watch);
      Typing.field.style.display = 'none';
      if (isByChild) _EndTyping();
    },

    fill: () => {
      Typing.field.value = Typing.known = Typing.filler;
    },

    changed: event => {
      const now = Typing.field.value, known = Typing.known;
      let same = 0;
      while (same < now.length && now[same] === known[same]) same++;
      for (let i = same; i < known.length; i++) _FieldKey(8);
      if (same < now.length) {
        const text = allocateUTF8(now.slice(same));
        _FieldTyped(text);
        _free(text);
      }
      Typing.known = now;
      if (!event.isComposing) Typing.fill();
    },
  },

  HasTouchKeyboard__deps: ['$Typing'],
  HasTouchKeyboard: function() {
    return matchMedia('(pointer: coarse)').matches;
  },
});
