// Messages to and from the page that shows this one in a frame: see HostPage.cpp. The app checks where they come from.
mergeInto(LibraryManager.library, {
  $Host__deps: ['$Page'],
  $Host__postset: "addEventListener('message', Host.hear); Host.receive();",
  $Host: {
    heard: [],
    hear: event => {
      const isFromHostPage = parent !== window && event.source === parent;
      if (!isFromHostPage) return;
      try {
        Host.heard.push(event.origin + '\n' + JSON.stringify(event.data));
      } catch {}  // not JSON, so it isn't meant for the app
    },
    // Takes the message for the new page out of the browser's history immediately. Otherwise, going back in the browser
    // would give it to the next child.
    receive: () => {
      if (!history.state || !history.state.message) return;
      Page.receive('message', history.state.message);
      history.replaceState(null, '');
    },
  },

  HasHostPage: function() { return parent !== window; },
  NextHostMessage__deps: ['$Host'],
  NextHostMessage: function() { return Host.heard.length ? stringToNewUTF8(Host.heard.shift()) : 0; },

  // Reloads the page without the arguments in its address. The message for the new page is kept in the browser's
  // history, where no other tab can see it.
  LaunchFullApp__deps: ['$Page'],
  LaunchFullApp: function(message) {
    if (Module.storageName) return false;
    history.replaceState({message: Page.withTime(UTF8ToString(message))}, '', location.pathname);
    location.reload();
    return true;
  },
  TakeMessageFromBeforeReload__deps: ['$Host'],
  TakeMessageFromBeforeReload: function() {
    const message = Page.take('message');
    return message ? stringToNewUTF8(message) : 0;
  },

  // The browser only delivers the message if the page has this origin.
  SendToHostPage: function(origin, text) {
    parent.postMessage(JSON.parse(UTF8ToString(text)), UTF8ToString(origin));
  },
});
