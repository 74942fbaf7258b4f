// The page around the program. It makes the object `Module` before the program is loaded:
//   canvas        shows the app
//   trialContext  of another canvas, to find out who draws; it is used up
//   arguments     as on a command line
//   environment   variables
//   storageName   of the database that keeps /home/kept; empty: nothing stays, and another tab may have the app
//   siblings      addresses of the other products' pages, by the name of their program
//   link          that the page was opened with
//   files         called when /home is filled; may write more files there, which are not kept
//   arrived       called for a file of the content: how much of what comes up to it is there, from 0 to 1
//   laterArrived  called for a song or for texts, which it fetches: 0 while they arrive, 1 when they are there, 2 when
//                 that failed
//   isCovered     called to find out whether the page still lies over the app
//   isOpenAlready called in place of starting, when another tab has the app
mergeInto(LibraryManager.library, {
  $Page__deps: ['$Kept', '$ENV', '$FS'],
  $Page__postset: 'Page.prepareCanvas(); addOnPreRun(Page.prepare);',
  $Page: {
    linkOf: program => 'link for ' + program,

    prepare: async () => {
      addRunDependency('page');
      Object.assign(ENV, Module.environment);
      FS.symlink(ENV.PROGRAM, '/proc/self/exe');
      if (Module.storageName) {
        if (!(await Page.isOnlyTab())) return Module.isOpenAlready();
        await Kept.open('/home/kept', Module.storageName);
      }
      Module.files(FS);
      document.addEventListener('visibilitychange', () => Page.follow(document.hidden));
      // Browsers allow sound only after a finger has come up, and phones take it away for a call.
      for (const kind of ['pointerup', 'touchend', 'keydown']) addEventListener(kind, Page.allowSound, true);
      removeRunDependency('page');
    },

    // Two would overwrite each other's work. The second hands its link to the first.
    isOnlyTab: () => new Promise(answer => {
      const channel = new BroadcastChannel(Module.storageName);
      if (!navigator.locks) return answer(true);  // on a page without https
      navigator.locks.request(Module.storageName, {ifAvailable: true}, lock => {
        if (lock) channel.onmessage = event => { Page.handed = event.data; };
        else channel.postMessage(Page.takeLink());
        answer(!!lock);
        return lock && new Promise(() => {});  // as long as this page is there
      });
    }),

    takeLink: () => {
      const name = Page.linkOf(Module.storageName), link = Module.link || localStorage.getItem(name) || '';
      Module.link = '';
      localStorage.removeItem(name);
      return link;
    },

    sound: () => Module.SDL2 && Module.SDL2.audioContext,
    allowSound: () => {
      if (Page.sound() && Page.sound().state !== 'running') Page.sound().resume();
    },

    follow: isHidden => {
      if (isHidden && Page.sound()) Page.sound().suspend();
      if (!isHidden) Page.allowSound();
      _PutAway(isHidden);
    },

    // Without a GPU only what has changed is drawn again, so the canvas has to keep the rest.
    prepareCanvas: () => {
      const trial = Module.trialContext, facts = trial && trial.getExtension('WEBGL_debug_renderer_info');
      const name = trial ? trial.getParameter(facts ? facts.UNMASKED_RENDERER_WEBGL : trial.RENDERER) : '';
      if (trial) trial.getExtension('WEBGL_lose_context')?.loseContext();
      Page.keepsCanvas = /swiftshader|llvmpipe|software/i.test(name);
      const canvas = Module.canvas, getContext = canvas.getContext;
      canvas.getContext = (kind, wishes) =>
        getContext.call(canvas, kind, Object.assign({}, wishes, {preserveDrawingBuffer: Page.keepsCanvas}));
    },
  },

  // The page says which app it is, and in which language.
  emscripten_set_window_title: function() {},

  KeepsItsCanvas__deps: ['$Page'],
  KeepsItsCanvas: function() {
    return Page.keepsCanvas;
  },
  BrowserName: function() {
    return allocateUTF8(navigator.userAgent);
  },
  BrowserLanguage: function() {
    return allocateUTF8(navigator.language || '');
  },
  BrowserIsOnline: function() {
    return navigator.onLine;
  },

  FileArrived: function(path) {
    return Module.arrived(UTF8ToString(path));
  },
  LaterArrived: function(path) {
    return Module.laterArrived(UTF8ToString(path));
  },
  PageCoversApp: function() {
    return Module.isCovered();
  },

  OpenTab: function(address) {
    const tab = window.open(UTF8ToString(address));
    if (tab) tab.opener = null;
    return !!tab;
  },

  HasSibling: function(program) {
    return UTF8ToString(program) in Module.siblings;
  },
  OpenSibling__deps: ['$Page'],
  OpenSibling: function(program, link) {
    localStorage.setItem(Page.linkOf(UTF8ToString(program)), UTF8ToString(link));
    location.assign(Module.siblings[UTF8ToString(program)]);
    return true;
  },
  LinkOfStart__deps: ['$Page'],
  LinkOfStart: function() {
    return allocateUTF8(Page.takeLink());
  },
  HandedLink__deps: ['$Page'],
  HandedLink: function() {
    const link = Page.handed;
    Page.handed = undefined;
    return link === undefined ? 0 : allocateUTF8(link);
  },
});
