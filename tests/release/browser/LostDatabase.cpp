// A tablet closes the database of an app that stays open, and shows pages again as they were left.
#include "FirstDay.h"
#include "support/browser/WebKit.h"

// A page that is being hidden gets no further turn.
TEST_F(ShippedPage, WhatIsSavedAfterTheDatabaseWasClosedIsKept) {
  app.Open("tables");
  app.browser.Evaluate(R"(document.addEventListener('visibilitychange', () => {
    Kept.database.close();
    Module.FS.writeFile(`/home/kept/saved while ${document.visibilityState}`, 'words');
  }, true))");
  app.browser.Send("Target.createTarget", Json::Object({{"url", "about:blank"}}));
  app.browser.WaitUntil("document.hidden && !Kept.connecting");
  app.browser.Send("Page.bringToFront");
  app.browser.WaitUntil("!document.hidden && !Kept.connecting");
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.readdir('/home/kept').filter(name => name.startsWith('saved')).sort()"),
            Json::List({"saved while hidden", "saved while visible"}));
}

// As it does for a grown-up who clears the browser's data.
TEST_F(ShippedPage, WhatWasDeletedInTheBrowserDoesNotComeBack) {
  app.Open("tables");
  app.browser.Evaluate("Module.FS.writeFile('/home/kept/child', 'words')");
  app.browser.WaitUntil("!Kept.changed.size");
  app.browser.Send("Storage.clearDataForOrigin", Json::Object({{"origin", app.address}, {"storageTypes", "all"}}));
  app.browser.WaitUntil("Kept.isFull");
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("Module.FS.analyzePath('/home/kept/child').exists"), Json(false));
}

namespace {

class InSafari : public FirstDay {
 protected:
  InSafari() : FirstDay(std::make_unique<WebKit>()) { app.hasTouch = false; }

  // Over the app would lie a card for grown-ups.
  void CloseCard() {
    app.browser.Open(app.address);
    app.browser.Evaluate("localStorage.setItem('told of home screen', 'yes')");
  }
};

}  // namespace

TEST_F(InSafari, StarsAreKeptAfterTheProcessWithTheDatabasesHasEnded) {
  CloseCard();
  GetStarted("tables");
  auto& webKit = static_cast<WebKit&>(app.browser);
  webKit.EndDatabases();
  const std::string stars = Stars();
  EXPECT_NE(stars, "0");
  // Again, and this browser's databases live in that process: nothing is left but what the page has.
  webKit.EndDatabases();
  app.browser.WaitUntil("Kept.isConnected() && !Kept.changed.size");
  CloseCard();
  app.Open("tables");
  EXPECT_EQ(Stars(), stars);
}
