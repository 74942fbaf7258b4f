// The device's keyboard: see DeviceKeyboard.cpp.
mergeInto(LibraryManager.library, {
  $Typing__deps: ['malloc', 'free'],
  $Typing__postset: 'addOnPreRun(() => Typing.prepare());',
  $Typing: {
    // Gives the backspace key something to delete: phones don't report the key itself, only that the text has changed.
    filler: '..',
    isByTouch: () => matchMedia('(pointer: coarse)').matches,
    // Splits text the way the backspace key deletes it: a letter with its accents. Older browsers can't do that.
    lettersOf: text => Intl.Segmenter ? Array.from(new Intl.Segmenter().segment(text), part => part.segment) : [...text],

    prepare: () => {
      Typing.createField();
      Module.canvas.addEventListener('touchend', Typing.tapped);
      Typing.keepCaretAfterFiller();
      Typing.useBrowserClipboard();
      Typing.workAroundSdl();
      // Browsers only compose accents and Chinese in their own fields, so we also need the invisible field for a
      // physical keyboard.
      if (!Typing.isByTouch()) setInterval(Typing.follow, 100);
    },

    createField: () => {
      const field = Typing.field = document.createElement('input');
      Object.assign(field, {autocomplete: 'off', autocapitalize: 'off', spellcheck: false, tabIndex: -1});
      // With smaller letters, an iPad would zoom in.
      field.style.cssText = 'position:fixed;opacity:0;border:0;padding:0;font-size:16px;pointer-events:none;display:none';
      field.setAttribute('autocorrect', 'off');
      document.body.append(field);
      field.addEventListener('input', Typing.changed);
      field.addEventListener('blur', () => Typing.close(Typing.isByTouch()));
      for (const kind of ['keydown', 'keypress', 'keyup']) field.addEventListener(kind, Typing.shareKey);
    },

    // When a finger slides along the space bar, the caret moves with it, but it has to stay after the filler.
    keepCaretAfterFiller: () => document.addEventListener('selectionchange', () => {
      const field = Typing.field;
      const first = Typing.filler.length;
      const isInFiller = document.activeElement === field && field.selectionStart < first;
      if (isInFiller) field.setSelectionRange(first, Math.max(first, field.selectionEnd));
    }),

    // Pasting has to insert what was copied last, in the app or elsewhere. The program's own clipboard doesn't know
    // about other apps, so we use the browser's, and hide these keys from the program.
    useBrowserClipboard: () => {
      addEventListener('keydown', event => {
        const isForClipboard = event.ctrlKey && !event.altKey && [67, 86, 88].includes(event.keyCode);  // C, V, X
        if (isForClipboard) event.stopImmediatePropagation();
      }, true);
      // The program selects everything on Ctrl+A. Macs use Cmd+A, but send no `keyup` for letters while Cmd is held, so
      // we hide the key from the program, and tell it to select everything.
      addEventListener('keydown', event => {
        const isCommandA = event.metaKey && event.keyCode === 65;
        if (!isCommandA) return;
        event.stopImmediatePropagation();
        event.preventDefault();
        _SelectAllInField();
      }, true);
      // Tell Safari that these commands are available. It asks first if nothing is selected on the page.
      for (const kind of ['copy', 'cut', 'paste']) {
        addEventListener('before' + kind, event => event.preventDefault());
        addEventListener(kind, kind === 'paste' ? Typing.paste : Typing.copy);
      }
    },

    workAroundSdl: () => {
      // Debian 12's SDL thinks that the numeric keypad types nothing, and calls preventDefault, which would stop the
      // browser from typing. So we disable that function.
      addEventListener('keydown', event => {
        const typesCharacter = event.key.length === 1 && !event.ctrlKey;
        if (typesCharacter) event.preventDefault = () => {};
      }, true);
      // SDL also stops the browser from giving the focus to a frame that is clicked, so we do it here.
      addEventListener('pointerup', () => window.focus(), true);
    },

    // Decides whether the page's field or the program handles a key. If a key changes the text, `changed` reports that.
    // The program handles all other keys itself.
    shareKey: event => {
      if (event.type === 'keydown' && event.key === 'Enter' && !event.isComposing) _OnFieldKeyPressed(13);
      const isCharacter = event.key.length === 1;
      const isCommand = isCharacter ? event.ctrlKey && !event.altKey
                      : /^(Tab|Escape|Arrow|Home|End|Page|Delete|Shift|Control)/.test(event.key);
      if (isCommand && !event.isComposing) event.preventDefault();
      else event.stopPropagation();
    },

    tapped: event => {
      const finger = event.changedTouches[0];
      const isField = Typing.place((box, found) =>
        _FindTappedField(finger.clientX - box.left, finger.clientY - box.top, box.width, box.height, found));
      if (!isField) return;
      Typing.fill();
      Typing.field.focus();
      // Keep following the program's focus. Its field only gets the tap in the next frame, and may then pass the focus
      // on to another field.
      clearInterval(Typing.watch);
      let checksLeft = 5;  // until the page's field is closed, if the program has no field with the focus
      Typing.watch = setInterval(() => {
        const isFieldFocused = Typing.place((box, found) => _FindFocusedField(box.width, box.height, found));
        checksLeft = isFieldFocused ? 2 : checksLeft - 1;
        if (checksLeft < 0) Typing.close(false);
      }, 100);
    },

    follow: () => {
      const isChosen = document.hasFocus() && Typing.place((box, found) => _FindFocusedField(box.width, box.height, found));
      if (!isChosen) return Typing.close(false);
      if (document.activeElement === Typing.field) return;
      Typing.fill();
      Typing.field.focus();
    },

    // Puts the page's field on top of the program's. The program's coordinates start at the corner of its canvas.
    place: find => {
      const field = Typing.field;
      const canvasBox = Module.canvas.getBoundingClientRect();
      const found = _malloc(24);  // a PageField, which has six numbers of four bytes
      const isFound = find(canvasBox, found);
      const start = found >> 2;
      const [left, top, width, height] = HEAPF32.subarray(start, start + 4);
      const [layout, isSecret] = HEAP32.subarray(start + 4, start + 6);
      _free(found);
      // On a computer, don't use the page's field for passwords, because the browser would offer to save them.
      if (!isFound || (isSecret && !Typing.isByTouch())) return false;
      const style = {left: canvasBox.left + left, top: canvasBox.top + top, width, height};
      for (const side in style) field.style[side] = style[side] + 'px';
      field.style.display = 'block';
      field.inputMode = ['text', 'email', 'numeric'][layout];
      // Without this, Chromium would offer to save the last letter of a password, and all pupils who share the tablet
      // would see it. After the first password in this field, it would offer to save any other text, too.
      if (isSecret) field.autocomplete = 'one-time-code';
      const type = isSecret ? 'password' : 'text';
      if (field.type !== type) field.type = type;
      return true;
    },

    close: isByChild => {
      if (Typing.field.style.display === 'none') return;
      clearInterval(Typing.watch);
      Typing.field.style.display = 'none';
      // Without this, the field would only lose the focus in the next frame, and swallow letters until then.
      Typing.field.blur();
      if (isByChild) _ClearFieldFocus();
    },

    fill: () => {
      Typing.field.value = Typing.known = Typing.filler;
    },

    type: letters => {
      const text = stringToNewUTF8(letters);
      _OnTextTypedInField(text);
      _free(text);
    },

    copy: event => {
      const selected = _SelectedText();
      const text = UTF8ToString(selected);
      _free(selected);
      if (!text) return;
      event.preventDefault();
      event.clipboardData.setData('text/plain', text);
      if (event.type === 'cut') _OnFieldKeyPressed(8);
    },

    paste: event => {
      event.preventDefault();
      let isChosen;
      Typing.place((box, found) => { isChosen = _FindFocusedField(box.width, box.height, found); });
      // Each letter is typed separately, so a whole book would freeze the page.
      if (isChosen) Typing.type(event.clipboardData.getData('text/plain').slice(0, 300));
    },

    changed: event => {
      const letters = Typing.lettersOf(Typing.field.value);
      const knownLetters = Typing.lettersOf(Typing.known);
      let sameCount = 0;
      while (sameCount < letters.length && letters[sameCount] === knownLetters[sameCount]) sameCount++;
      for (let i = sameCount; i < knownLetters.length; i++) _OnFieldKeyPressed(8);  // backspace
      if (sameCount < letters.length) Typing.type(letters.slice(sameCount).join(''));
      Typing.known = Typing.field.value;
      if (!event.isComposing) Typing.fill();
    },
  },

  HasTouchKeyboard__deps: ['$Typing'],
  HasTouchKeyboard: function() {
    return Typing.isByTouch();
  },
  TouchKeyboardIsVisible__deps: ['$Typing'],
  TouchKeyboardIsVisible: function() {
    return Typing.isByTouch() && Typing.field.style.display !== 'none';
  },
});
