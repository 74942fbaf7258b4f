// Web pages that the program opens, each in a tab of its own. The program hears of a click in its next frame. Safari
// opens a tab only within the click, or in frames that were asked for there, for a second.
mergeInto(LibraryManager.library, {
  $Tabs__postset: "for (const kind of ['click', 'touchend', 'keydown']) addEventListener(kind, Tabs.clicked, true);",
  $Tabs: {
    wanted: '',
    latest: 0,  // until then, the frames of the last click look for it
    opened: {address: '', time: 0},

    clicked: () => {
      const latest = Tabs.latest = performance.now() + 900;
      const look = () => {
        if (latest !== Tabs.latest) return;  // there was another click
        if (Tabs.wanted) Tabs.open();
        if (performance.now() < latest) requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    },

    // What the browser refuses, such as after a service's slow answer, is a link for the next click.
    open: () => {
      const address = Tabs.wanted, tab = window.open(address);
      Tabs.wanted = '';
      if (!tab) return Module.offerWebPage(address);
      tab.opener = null;
      Tabs.opened = {address, time: performance.now()};
    },
  },

  OpenTab__deps: ['$Tabs'],
  OpenTab: function(address) {
    const wanted = UTF8ToString(address), now = performance.now();
    if (wanted === Tabs.opened.address && now < Tabs.opened.time + 1000) return;  // a double tap
    Tabs.wanted = wanted;
    if (now >= Tabs.latest) Tabs.open();
  },
});
