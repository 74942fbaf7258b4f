// The content comes in parts. While a child waits for them, the app says so, and the page never stands still.
#include "ShippedPage.h"

using testing::HasSubstr;

static void SetNetwork(Browser& browser, bool isAway) {
  browser.Send("Network.enable");
  browser.Send("Network.setBypassServiceWorker", Json::Object({{"bypass", true}}));  // it has a network of its own
  browser.Send(
      "Network.emulateNetworkConditions",
      Json::Object({{"offline", isAway}, {"latency", 100}, {"downloadThroughput", 1 << 20}, {"uploadThroughput", -1}}));
}

TEST_F(ShippedPage, OnASlowNetworkTheAppTellsWhatItWaitsFor) {
  SetNetwork(app.browser, false);
  app.Open("tables");
  app.WaitUntil([&] { return app.CanPress("getStartedButton"); }, "the first screen is not there");
  SetNetwork(app.browser, true);
  app.TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"}, [&] {
    if (!app.IsShown("LoadingIndicator/container") ||
        !app.TextOf("messageLayerMask/messageText").contains("not connected"))
      return false;
    app.browser.Picture("page-without-network");
    EXPECT_TRUE(app.IsShown("downloadProgress"));
    SetNetwork(app.browser, false);
    return true;
  });
  EXPECT_THAT(app.browser.Evaluate("warnings.join()").As<std::string>(), testing::Not(HasSubstr("stands still")));
}

// A grown-up may look at the lessons of any product, wherever the page stands.
TEST_F(ShippedPage, ALessonOfAnotherProductIsWaitedForToo) {
  app.Open("tables", "?preview=1070");
  app.WaitUntil([&] { return app.IsShown("helloLabel"); }, "the lesson does not come up");
  EXPECT_THAT(app.browser.Evaluate("warnings.join()").As<std::string>(), testing::Not(HasSubstr("stands still")));
}
