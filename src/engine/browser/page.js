// The page around the program. It makes the object `Module` before the program is loaded:
//   canvas        shows the app
//   trialContext  of another canvas, to find out who draws; it is used up
//   arguments     as on a command line
//   environment   variables
//   storageName   of the database that keeps /home/kept; empty: nothing stays, and another tab may have the app
//   siblings      addresses of the other products' pages, by the name of their program
//   link          that the page was opened with
//   files         called when /home/kept is filled, and waited for; may write more files, of which those in it stay
//   arrived       called for a file of the content: how much of what comes up to it is there, from 0 to 1
//   laterArrived  called for a song or for texts, which it fetches: 0 while they arrive, 1 when they are there, 2 when
//                 that failed
//   isCovered     called to find out whether the page still lies over the app
//   offerWebPage  called with an address that the browser opens only at a click
//   isOpenAlready called in place of starting, when another tab has the app
//   quit          called when the program ends, with its status and what to throw
mergeInto(LibraryManager.library, {
  $Page__deps: ['$Kept', '$ENV', '$FS'],
  // `quit_` is emscripten's. Only older versions take it from the page by themselves.
  $Page__postset: 'quit_ = Module.quit; Page.expectReturn(); Page.prepareCanvas(); Page.receiveLink();' +
    'Page.stored = Page.readStored(); addOnPreRun(Page.prepare);',
  $Page: {
    linkOf: program => 'link for ' + program,

    // Browsers may show a page again as it was left, even while it was loading, or while nobody looks. By then, another
    // one may have kept newer work, and the lock is gone.
    expectReturn: () => {
      let isAway = false;
      addEventListener('pagehide', () => { Page.isLeft = !!Module.storageName; });
      document.addEventListener('visibilitychange', event => {
        if (!Page.isLeft) return;
        if (document.hidden && !isAway) return isAway = true;  // it is just being left, and saves
        event.stopImmediatePropagation();  // the app stays away
        Kept.letGo();
        if (!document.hidden) location.reload();
      });
    },

    // Begins while the program is still on its way. Null: another tab has the app, and two would overwrite each other's
    // work.
    readStored: async () =>
      Module.storageName && await Page.isOnlyTab() ? Kept.read(Module.storageName) : null,

    prepare: async () => {
      addRunDependency('page');
      Object.assign(ENV, Module.environment);
      FS.symlink(ENV.PROGRAM, '/proc/self/exe');
      if (Module.storageName) {
        const stored = await Page.stored || await Page.readStored();  // a page that was just left lets go a little later
        if (!stored) return Page.leaveToOther();
        Kept.open('/home/kept', stored);
      }
      await Module.files(FS);
      document.addEventListener('visibilitychange', () => Page.follow(document.hidden));
      // Browsers allow sound only after a finger has come up, and phones take it away for a call.
      for (const kind of ['pointerup', 'touchend', 'keydown']) addEventListener(kind, Page.allowSound, true);
      removeRunDependency('page');
    },

    isOnlyTab: () => new Promise(answer => {
      if (!navigator.locks) return answer(true);  // on a page without https
      navigator.locks.request(Module.storageName, {ifAvailable: true}, lock => {
        if (lock) new BroadcastChannel(Module.storageName).onmessage = event => { Page.handed = event.data; };
        answer(!!lock);
        return lock && new Promise(() => {});  // as long as this page is there
      });
    }),
    leaveToOther: () => {
      new BroadcastChannel(Module.storageName).postMessage(Module.link || Page.withTime(Page.take('link')));
      Module.isOpenAlready();
    },

    // What another page hands over signs a child in. Before anybody reads it, the next one may have the tablet: there
    // was no network, the lid was shut, or the tab that has the app lay behind others. So it counts for a minute.
    withTime: text => Date.now() + ' ' + text,
    isRecent: time => Math.abs(Date.now() - time) < 60000,
    ifRecent: text => {
      const [, time, rest] = /^(\d+) ([^]*)/.exec(text) || [];
      return Page.isRecent(time) ? rest : '';
    },

    // The program may be on its way for longer. So it is received at once, and then counts as long as somebody looks at
    // this page. One that begins unseen was put away on the way to it.
    received: {},
    receive: (kind, text) => { Page.received[kind] = document.hidden ? '' : Page.ifRecent(text); },
    receiveLink: () => {
      for (const program in Module.siblings) {
        const name = Page.linkOf(program);
        if (program === Module.storageName) Page.receive('link', localStorage.getItem(name));
        localStorage.removeItem(name);  // also where the other page never came
      }
      Page.clock = Date.now() - performance.now();
      document.addEventListener('visibilitychange', () => { if (document.hidden) Page.received = {}; });
    },
    take: kind => {
      // No page hears that the device has slept, but of the two clocks only one has gone on.
      if (!Page.isRecent(Page.clock + performance.now())) Page.received = {};
      const text = Page.received[kind] || '';
      Page.received[kind] = '';
      return text;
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
      Page.keepsCanvas = /swiftshader|llvmpipe|software|basic render/i.test(name);
      const canvas = Module.canvas, getContext = canvas.getContext;
      canvas.getContext = (kind, wishes) =>
        getContext.call(canvas, kind, Object.assign({}, wishes, {preserveDrawingBuffer: Page.keepsCanvas}));
    },
  },

  // The page says which app it is, and in which language.
  emscripten_set_window_title: function() {},

  // Without a GPU, a picture takes four times as long on a screen with 3840 pixels in a row. Every other one will do.
  emscripten_get_device_pixel_ratio__deps: ['$Page'],
  emscripten_get_device_pixel_ratio: function() {
    return Page.keepsCanvas && innerWidth * devicePixelRatio > 3500 ? devicePixelRatio / 2 : devicePixelRatio;
  },

  KeepsItsCanvas__deps: ['$Page'],
  KeepsItsCanvas: function() {
    return Page.keepsCanvas;
  },
  BrowserName: function() {
    return stringToNewUTF8(navigator.userAgent);
  },
  BrowserLanguage: function() {
    return stringToNewUTF8(navigator.language || '');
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

  HasSibling: function(program) {
    return UTF8ToString(program) in Module.siblings;
  },
  OpenSibling__deps: ['$Page'],
  OpenSibling: function(program, link) {
    localStorage.setItem(Page.linkOf(UTF8ToString(program)), Page.withTime(UTF8ToString(link)));
    location.assign(Module.siblings[UTF8ToString(program)]);
    return true;
  },
  LinkOfStart__deps: ['$Page'],
  LinkOfStart: function() {
    const link = Module.link || Page.take('link');
    Module.link = '';
    return stringToNewUTF8(link);
  },
  HandedLink__deps: ['$Page'],
  HandedLink: function() {
    const link = Page.handed;
    Page.handed = undefined;
    // Those of an address have no time.
    return link === undefined ? 0 : stringToNewUTF8(/^\d/.test(link) ? Page.ifRecent(link) : link);
  },
});
