// Opens web pages for the program, each in its own tab. The program only hears of a click in its next frame. But Safari
// only opens tabs during the click, or for a second afterwards, in frames that were requested during the click.
mergeInto(LibraryManager.library, {
  $Tabs__postset: "for (const kind of ['click', 'touchend', 'keydown']) addEventListener(kind, Tabs.clicked, true);",
  $Tabs: {
    wanted: '',
    clickedAt: 0,   // for a while after this, each frame checks `wanted`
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

    // If the browser refuses, for example because a service was slow to reply, the page offers a link to click on.
    open: () => {
      const address = Tabs.wanted;
      const tab = window.open(address);
      Tabs.wanted = '';
      if (!tab) return Module.offerWebPage(address);
      tab.opener = null;
      Tabs.opened = {address, time: performance.now()};
    },
  },

  OpenTab__deps: ['$Tabs'],
  OpenTab: function(address) {
    const wanted = UTF8ToString(address);
    // Ignore the second tap of a double tap. The program may not hear of it until the user returns from the new tab.
    const isSecondTap = wanted === Tabs.opened.address && Tabs.clickedAt < Tabs.opened.time + 1000;
    if (isSecondTap) return;
    Tabs.wanted = wanted;
    const isAnyFrameChecking = performance.now() < Tabs.clickedAt + Tabs.patience;
    if (!isAnyFrameChecking) Tabs.open();
  },
});
