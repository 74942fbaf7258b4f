// Connects the program to the page around it. Before loading the program, that page creates the object `Module`:
//   canvas        shows the app
//   trialContext  context of another canvas, to find out if there is a GPU; can't be used afterwards
//   arguments     as on a command line
//   environment   environment variables
//   storageName   name of the database that stores /home/kept; if empty, nothing is stored, and several tabs may run
//   siblings      addresses of all products' pages, including this one, by the name of their program
//   link          the link that opened the page
//   files         called and awaited once /home/kept is filled; may add files, of which those in /home/kept are stored
//   arrived       called with a content file; returns how much of the content up to this file has arrived, from 0 to 1
//   laterArrived  called with a song or a translation, and downloads it; returns 0 while loading, 1 when done, and 2 if
//                 the download has failed
//   isCovered     returns true while the page covers the app
//   offerWebPage  called with an address that the browser only opens after a click
//   isOpenAlready called instead of starting if another tab has the app open
//   quit          called when the program ends, with its exit status and the exception to throw
mergeInto(LibraryManager.library, {
  $Page__deps: ['$Kept', '$ENV', '$FS'],
  // Emscripten calls `quit_` when the program ends. Only older versions set it to `Module.quit` themselves.
  $Page__postset: 'quit_ = Module.quit; Page.expectReturn(); Page.prepareCanvas(); Page.receiveLink();' +
    'Page.stored = Page.readStored(); addOnPreRun(Page.prepare);',
  $Page: {
    linkOf: program => 'link for ' + program,

    // Browsers may bring back a page exactly as it was left, even if it was still loading, and even in the background.
    // By then, another page may have saved newer work, and this one no longer holds the lock, so it reloads itself.
    expectReturn: () => {
      let isAway = false;
      addEventListener('pagehide', () => { Page.isLeft = !!Module.storageName; });
      document.addEventListener('visibilitychange', event => {
        if (!Page.isLeft) return;
        if (document.hidden && !isAway) return isAway = true;  // the page is just being left, and has to save
        event.stopImmediatePropagation();  // don't wake the app up
        Kept.letGo();
        if (!document.hidden) location.reload();
      });
    },

    // Reads the stored files while the program is still loading. Returns null if another tab has the app open, because
    // two tabs would overwrite each other's work.
    readStored: async () =>
      Module.storageName && await Page.isOnlyTab() ? Kept.read(Module.storageName) : null,

    prepare: async () => {
      addRunDependency('page');
      Object.assign(ENV, Module.environment);
      FS.symlink(ENV.PROGRAM, '/proc/self/exe');
      if (Module.storageName) {
        // Try again if it failed, because a page that has just been left is slow to release its lock.
        const stored = await Page.stored || await Page.readStored();
        if (!stored) return Page.leaveToOther();
        Kept.open('/home/kept', stored);
      }
      await Module.files(FS);
      document.addEventListener('visibilitychange', () => Page.follow(document.hidden));
      // Browsers only allow sound after a touch has ended, and phones interrupt it for calls, so try again after every
      // touch.
      for (const kind of ['pointerup', 'touchend', 'keydown']) addEventListener(kind, Page.allowSound, true);
      removeRunDependency('page');
    },

    isOnlyTab: () => new Promise(answer => {
      if (!navigator.locks) return answer(true);  // the page doesn't use https
      navigator.locks.request(Module.storageName, {ifAvailable: true}, lock => {
        if (lock) new BroadcastChannel(Module.storageName).onmessage = event => { Page.handed = event.data; };
        answer(!!lock);
        return lock && new Promise(() => {});  // holds the lock for as long as this page exists
      });
    }),
    leaveToOther: () => {
      new BroadcastChannel(Module.storageName).postMessage(Module.link || Page.withTime(Page.take('link')));
      Module.isOpenAlready();
    },

    // A link or message from another page can sign a child in. The app may read it much later, if there is no network,
    // the lid is shut, or the app's tab is in the background. By then, the next child may have the tablet, so links and
    // messages expire after a minute.
    withTime: text => Date.now() + ' ' + text,
    isRecent: time => Math.abs(Date.now() - time) < 60000,
    ifRecent: text => {
      const [, time, rest] = /^(\d+) ([^]*)/.exec(text) || [];
      return Page.isRecent(time) ? rest : '';
    },

    // The program may take more than a minute to load. So we check the age of a link or message right away, and then
    // keep it for as long as the page stays visible. If the page is hidden at the start, the child has already left it,
    // so we ignore the link or message.
    received: {},
    receive: (kind, text) => { Page.received[kind] = document.hidden ? '' : Page.ifRecent(text); },
    receiveLink: () => {
      for (const program in Module.siblings) {
        const name = Page.linkOf(program);
        if (program === Module.storageName) Page.receive('link', localStorage.getItem(name));
        localStorage.removeItem(name);  // removes all links, in case a product's page never opened
      }
      Page.clock = Date.now() - performance.now();
      document.addEventListener('visibilitychange', () => { if (document.hidden) Page.received = {}; });
    },
    take: kind => {
      // Pages aren't told that the device has slept. But except on Windows, only one of these two clocks continues
      // during sleep, so if they have moved apart, the link or message has expired.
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
      _SetAppInBackground(isHidden);
    },

    // Without a GPU, we only redraw what has changed, so the canvas has to keep the rest.
    prepareCanvas: () => {
      Page.keepsCanvas = /swiftshader|llvmpipe|software|basic render/i.test(Page.rendererName());
      const canvas = Module.canvas;
      const getContext = canvas.getContext;
      canvas.getContext = (kind, attributes) =>
        getContext.call(canvas, kind, Object.assign({}, attributes, {preserveDrawingBuffer: Page.keepsCanvas}));
    },
    // Returns the name of the GPU, or of the software that takes its place. Frees the trial context.
    rendererName: () => {
      const trial = Module.trialContext;
      if (!trial) return '';
      const debugInfo = trial.getExtension('WEBGL_debug_renderer_info');
      const name = trial.getParameter(debugInfo ? debugInfo.UNMASKED_RENDERER_WEBGL : trial.RENDERER);
      trial.getExtension('WEBGL_lose_context')?.loseContext();
      return name;
    },
  },

  // The page sets its own title, with the app's name in the right language.
  emscripten_set_window_title: function() {},

  // Without a GPU, a frame takes four times as long on a 4K screen, so we only use every other pixel there.
  emscripten_get_device_pixel_ratio__deps: ['$Page'],
  emscripten_get_device_pixel_ratio: function() {
    const isLargeScreen = innerWidth * devicePixelRatio > 3500;
    return Page.keepsCanvas && isLargeScreen ? devicePixelRatio / 2 : devicePixelRatio;
  },

  PreservesDrawingBuffer__deps: ['$Page'],
  PreservesDrawingBuffer: function() {
    return Page.keepsCanvas;
  },
  BrowserUserAgent: function() {
    return stringToNewUTF8(navigator.userAgent);
  },
  BrowserIsOnline: function() {
    return navigator.onLine;
  },

  DownloadProgressUpToFile: function(path) {
    return Module.arrived(UTF8ToString(path));
  },
  StartOrCheckFileDownload: function(path) {
    return Module.laterArrived(UTF8ToString(path));
  },
  PageCoversApp: function() {
    return Module.isCovered();
  },

  HasSiblingApp: function(program) {
    return UTF8ToString(program) in Module.siblings;
  },
  OpenSiblingApp__deps: ['$Page'],
  OpenSiblingApp: function(program, link) {
    localStorage.setItem(Page.linkOf(UTF8ToString(program)), Page.withTime(UTF8ToString(link)));
    location.assign(Module.siblings[UTF8ToString(program)]);
    return true;
  },
  TakeLinkFromLaunch__deps: ['$Page'],
  TakeLinkFromLaunch: function() {
    const link = Module.link || Page.take('link');
    Module.link = '';
    return stringToNewUTF8(link);
  },
  TakeLinkFromOtherTab__deps: ['$Page'],
  TakeLinkFromOtherTab: function() {
    const link = Page.handed;
    Page.handed = undefined;
    if (link === undefined) return 0;
    // A link from the page's address has no timestamp, and doesn't expire.
    const hasTimestamp = /^\d/.test(link);
    return stringToNewUTF8(hasTimestamp ? Page.ifRecent(link) : link);
  },
});
