// The page that shows this one inside itself: see HostPage.cpp. Whether it may speak is decided there, by its origin.
mergeInto(LibraryManager.library, {
  $Host__deps: ['$Page'],
  $Host__postset: "addEventListener('message', Host.hear); Host.receive();",
  $Host: {
    heard: [],
    hear: event => {
      if (parent === window || event.source !== parent) return;
      try {
        Host.heard.push(event.origin + '\n' + JSON.stringify(event.data));
      } catch {}  // the app speaks JSON: this is for somebody else
    },
    // At once, or the way back would bring it to the next child.
    receive: () => {
      if (!history.state || !history.state.message) return;
      Page.receive('message', history.state.message);
      history.replaceState(null, '');
    },
  },

  HasHostPage: function() { return parent !== window; },
  NextHostMessage__deps: ['$Host'],
  NextHostMessage: function() { return Host.heard.length ? stringToNewUTF8(Host.heard.shift()) : 0; },

  // The page opens once more, without the words in its address. What the new one shall hear outlives this in the
  // browser's history, where no other tab sees it.
  BeginWholeApp__deps: ['$Page'],
  BeginWholeApp: function(message) {
    if (Module.storageName) return false;
    history.replaceState({message: Page.withTime(UTF8ToString(message))}, '', location.pathname);
    location.reload();
    return true;
  },
  HandedMessage__deps: ['$Host'],
  HandedMessage: function() {
    const message = Page.take('message');
    return message ? stringToNewUTF8(message) : 0;
  },

  // The browser hands it over only if the page is of that origin.
  SendToHostPage: function(origin, text) {
    parent.postMessage(JSON.parse(UTF8ToString(text)), UTF8ToString(origin));
  },
});
