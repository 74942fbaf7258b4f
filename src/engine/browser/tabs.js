// Web pages that the program opens, each in a tab of its own. The program hears of a click in its next frame. Safari
// opens a tab only within the click, or in frames that were asked for there, for a second.
mergeInto(LibraryManager.library, {
  $Tabs__postset: "for (const kind of ['click', 'touchend', 'keydown']) addEventListener(kind, Tabs.clicked, true);",
  $Tabs: {
    wanted: '',
    clickedAt: 0,   // for a while after that, the frames of the click look for it
    patience: 900,  // ms
    opened: {address: '', time: 0},

    clicked: () => {
      const clickedAt = Tabs.clickedAt = performance.now();
      const look = () => {
        if (clickedAt !== Tabs.clickedAt) return;  // there was another click
        if (Tabs.wanted) Tabs.open();
        if (performance.now() < clickedAt + Tabs.patience) requestAnimationFrame(look);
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
    const wanted = UTF8ToString(address);
    // The program may hear of a double tap only once somebody comes back from the tab that the first one has opened.
    if (wanted === Tabs.opened.address && Tabs.clickedAt < Tabs.opened.time + 1000) return;
    Tabs.wanted = wanted;
    if (performance.now() >= Tabs.clickedAt + Tabs.patience) Tabs.open();
  },
});
