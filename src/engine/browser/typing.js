// The device's keyboard: see DeviceKeyboard.cpp.
mergeInto(LibraryManager.library, {
  $Typing__deps: ['malloc', 'free'],
  $Typing__postset: 'addOnPreRun(() => Typing.prepare());',
  $Typing: {
    // Something for the backspace key to delete: phones tell of no key, but of the text that has changed.
    filler: '..',
    isByTouch: () => matchMedia('(pointer: coarse)').matches,
    // As the backspace key takes them away: an accent goes with its letter. Older browsers count without that.
    lettersOf: text => Intl.Segmenter ? Array.from(new Intl.Segmenter().segment(text), part => part.segment) : [...text],

    prepare: () => {
      const field = Typing.field = document.createElement('input');
      Object.assign(field, {autocomplete: 'off', autocapitalize: 'off', spellcheck: false, tabIndex: -1});
      // Smaller letters would make an iPad zoom in.
      field.style.cssText = 'position:fixed;opacity:0;border:0;padding:0;font-size:16px;pointer-events:none;display:none';
      field.setAttribute('autocorrect', 'off');
      document.body.append(field);
      Module.canvas.addEventListener('touchend', Typing.tapped);
      field.addEventListener('input', Typing.changed);
      field.addEventListener('blur', () => Typing.close(Typing.isByTouch()));
      // A finger that slides along the space bar takes the caret with it, but the filler has to stay before that.
      document.addEventListener('selectionchange', () => {
        const first = Typing.filler.length;
        if (document.activeElement === field && field.selectionStart < first)
          field.setSelectionRange(first, Math.max(first, field.selectionEnd));
      });
      // What was copied last counts, here or elsewhere. The program's own clipboard knows only one of the two, so the
      // browser's takes its place, and these keys are kept from the program.
      addEventListener('keydown', event => {
        const isForClipboard = event.ctrlKey && !event.altKey && [67, 86, 88].includes(event.keyCode);  // C, V, X
        if (isForClipboard) event.stopImmediatePropagation();
      }, true);
      // The program selects all at Ctrl+A. On a Mac that is Cmd+A, and no letter comes up while Cmd is held.
      addEventListener('keydown', event => {
        if (!event.metaKey || event.keyCode !== 65) return;
        event.stopImmediatePropagation();
        event.preventDefault();
        _SelectFieldText();
      }, true);
      // Of a page where nothing is selected, Safari asks first whether there is anything to do.
      for (const kind of ['copy', 'cut', 'paste']) {
        addEventListener('before' + kind, event => event.preventDefault());
        addEventListener(kind, kind === 'paste' ? Typing.paste : Typing.copy);
      }
      // Debian 12's SDL takes the number block for keys that write nothing, and forbids the browser to write with them.
      addEventListener('keydown', event => {
        if (event.key.length === 1 && !event.ctrlKey) event.preventDefault = () => {};
      }, true);
      // It also forbids it to give the keyboard to a frame that is clicked.
      addEventListener('pointerup', () => window.focus(), true);
      // A browser composes accents and Chinese only in a field of its own, so a computer's keyboard needs it as well.
      if (!Typing.isByTouch()) setInterval(Typing.follow, 100);
      for (const kind of ['keydown', 'keypress', 'keyup']) field.addEventListener(kind, event => {
        if (kind === 'keydown' && event.key === 'Enter' && !event.isComposing) _FieldKey(13);
        // What changes the text is told by the text. The program hears the others itself.
        const isCommand = event.key.length === 1 ? event.ctrlKey && !event.altKey
                        : /^(Tab|Escape|Arrow|Home|End|Page|Delete|Shift|Control)/.test(event.key);
        if (isCommand && !event.isComposing) event.preventDefault();
        else event.stopPropagation();
      });
    },

    tapped: event => {
      const finger = event.changedTouches[0];
      const isField = Typing.place((box, found) =>
        _TappedField(finger.clientX - box.left, finger.clientY - box.top, box.width, box.height, found));
      if (!isField) return;
      Typing.fill();
      Typing.field.focus();
      // The program's own field gets the tap in its next turn, and may hand on to another.
      clearInterval(Typing.watch);
      let patience = 5;
      Typing.watch = setInterval(() => {
        patience = Typing.place((box, found) => _FocusedField(box.width, box.height, found)) ? 2 : patience - 1;
        if (patience < 0) Typing.close(false);
      }, 100);
    },

    follow: () => {
      const isChosen = document.hasFocus() && Typing.place((box, found) => _FocusedField(box.width, box.height, found));
      if (!isChosen) return Typing.close(false);
      if (document.activeElement === Typing.field) return;
      Typing.fill();
      Typing.field.focus();
    },

    // Lays the page's field over the one that is found. The program counts from the corner of its canvas.
    place: find => {
      const field = Typing.field, box = Module.canvas.getBoundingClientRect();
      const found = _malloc(24), isFound = find(box, found), at = found >> 2;
      const [left, top, width, height] = HEAPF32.subarray(at, at + 4), layout = HEAP32[at + 4], isSecret = HEAP32[at + 5];
      _free(found);
      // On a computer, the browser would offer to keep the password.
      if (!isFound || (isSecret && !Typing.isByTouch())) return false;
      const style = {left: box.left + left, top: box.top + top, width, height};
      for (const side in style) field.style[side] = style[side] + 'px';
      field.style.display = 'block';
      field.inputMode = ['text', 'email', 'numeric'][layout];
      // Chromium would offer to keep a password's last letter, to each pupil of a shared tablet. Once the field has taken
      // one, it would do so with any text.
      if (isSecret) field.autocomplete = 'one-time-code';
      if (field.type !== (isSecret ? 'password' : 'text')) field.type = isSecret ? 'password' : 'text';
      return true;
    },

    close: isByChild => {
      if (Typing.field.style.display === 'none') return;
      clearInterval(Typing.watch);
      Typing.field.style.display = 'none';
      // By itself it would lose the keyboard only with the next picture, and swallow letters until then.
      Typing.field.blur();
      if (isByChild) _EndTyping();
    },

    fill: () => {
      Typing.field.value = Typing.known = Typing.filler;
    },

    type: letters => {
      const text = stringToNewUTF8(letters);
      _FieldTyped(text);
      _free(text);
    },

    copy: event => {
      const selected = _SelectedText(), text = UTF8ToString(selected);
      _free(selected);
      if (!text) return;
      event.preventDefault();
      event.clipboardData.setData('text/plain', text);
      if (event.type === 'cut') _FieldKey(8);
    },

    paste: event => {
      event.preventDefault();
      let isChosen;
      Typing.place((box, found) => { isChosen = _FocusedField(box.width, box.height, found); });
      // Each letter is typed. A whole book would hold up the page.
      if (isChosen) Typing.type(event.clipboardData.getData('text/plain').slice(0, 300));
    },

    changed: event => {
      const now = Typing.lettersOf(Typing.field.value), known = Typing.lettersOf(Typing.known);
      let same = 0;
      while (same < now.length && now[same] === known[same]) same++;
      for (let i = same; i < known.length; i++) _FieldKey(8);
      if (same < now.length) Typing.type(now.slice(same).join(''));
      Typing.known = Typing.field.value;
      if (!event.isComposing) Typing.fill();
    },
  },

  HasTouchKeyboard__deps: ['$Typing'],
  HasTouchKeyboard: function() {
    return Typing.isByTouch();
  },
  TouchKeyboardIsUp__deps: ['$Typing'],
  TouchKeyboardIsUp: function() {
    return Typing.isByTouch() && Typing.field.style.display !== 'none';
  },
});
