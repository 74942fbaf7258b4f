// The content is loaded in parts. While a child waits for one, the app must say so, and the page must never freeze.
#include <thread>

#include "ShippedPage.h"
#include "engine/storage/Files.h"

enum class NetworkState { Slow, Off };

static void SetNetwork(Browser& browser, NetworkState state) {
  browser.Send("Network.enable");
  // Chromium doesn't slow down the service worker's requests, so the page must make them itself.
  browser.Send("Network.setBypassServiceWorker", Json::Object({{"bypass", true}}));
  // The browser's cache may already have the files, because the worker has fetched them.
  browser.Send("Network.setCacheDisabled", Json::Object({{"cacheDisabled", true}}));
  constexpr int bytesPerSecond = 1 << 20, unlimited = -1;
  browser.Send("Network.emulateNetworkConditions", Json::Object({{"offline", state == NetworkState::Off},
                                                                 {"latency", 100},
                                                                 {"downloadThroughput", bytesPerSecond},
                                                                 {"uploadThroughput", unlimited}}));
}

static bool NeverStoodStill(Browser& browser) {
  return !browser.Evaluate("warnings.join()").As<std::string>().contains("page is blocked");
}

TEST_F(ShippedPage, AppSaysThatItIsWaitingForTheNetwork) {
  SetNetwork(app.browser, NetworkState::Slow);
  app.Open("tables");
  app.WaitUntil([&] { return app.CanPress("getStartedButton"); }, "the first screen is not there");

  SetNetwork(app.browser, NetworkState::Off);
  bool hasShownMessage = false;
  auto switchOnAfterMessage = [&] {
    const Json messages = app.Find("messageLayerMask/messageText");  // the message may disappear at any moment
    const bool isShown = messages.Size() > 0 && messages[size_t(0)].Get("text", "").contains("not connected");
    if (!isShown) return false;

    hasShownMessage = true;
    app.browser.Picture("page-without-network");
    EXPECT_TRUE(app.IsShown("downloadProgress"));
    SetNetwork(app.browser, NetworkState::Slow);
    return true;
  };
  app.TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"}, switchOnAfterMessage);
  EXPECT_TRUE(hasShownMessage);
  EXPECT_TRUE(NeverStoodStill(app.browser));
}

// If a whole class shares a connection, the start script may take more than a minute to arrive. The page mustn't give
// up as long as other files keep arriving. This test shortens the page's timeout from a minute to 4 seconds.
TEST_F(ShippedPage, StartIsOnlyGivenUpAfterAMinuteWithoutData) {
  RunInNewPages(R"(
      for (const name of ['setTimeout', 'setInterval']) {
        const wait = window[name];
        window[name] = (call, time, ...given) => wait(call, time === 60000 ? 4000 : time, ...given);
      })");
  app.host.AnswerNext("GET", "/start.js", {.kind = HttpAnswer::Kind::Hang});
  app.browser.Send("Page.navigate", Json::Object({{"url", app.address + "/tables/"}}));
  app.browser.WaitUntil("document.querySelector('#cover button')");

  app.browser.Send("Network.clearBrowserCache");
  const std::filesystem::path site = Files::ContentFolder().parent_path() / "site";
  double delay = 0;
  for (const char* name : {"parts/list.packed", "parts/0.packed", "parts/1.packed", "start.js"}) {
    delay += 2.5;
    app.host.AnswerNext(
        "GET", std::string("/") + name,
        {.body = Files::Read(site / name).value(), .headers = {{"Content-Type", "text/javascript"}}, .delay = delay});
  }
  app.Open("tables");
  EXPECT_EQ(app.browser.Evaluate("document.getElementById('message').textContent").As<std::string>(), "");
}

// A grown-up can preview the lessons of any product, whichever product's page they're on. Other products' lessons
// aren't among the files that a page starts with. If the app didn't wait for them, the page would freeze until they're
// there.
TEST_F(ShippedPage, AppAlsoWaitsForALessonOfAnotherProduct) {
  const std::string mathsLesson = "1070";
  app.Open("tables", "?preview=" + mathsLesson);
  app.WaitUntil([&] { return app.IsShown("helloLabel"); }, "the lesson does not come up");
  EXPECT_TRUE(NeverStoodStill(app.browser));
}

// The Chinese fonts are half as large as the program, so at startup, only people who read Chinese wait for them.
TEST_F(ShippedPage, ChineseFontsAndTextsLoadFirstInAChineseBrowser) {
  SetNetwork(app.browser, NetworkState::Slow);
  const Json userAgent = app.browser.Evaluate("navigator.userAgent");
  app.browser.Send("Emulation.setUserAgentOverride",
                   Json::Object({{"userAgent", userAgent}, {"acceptLanguage", "zh-CN"}}));
  app.Open("tables");
  EXPECT_EQ(app.TextOf("getStartedButton"), "开始");
  app.browser.Picture("page-chinese");
  EXPECT_TRUE(NeverStoodStill(app.browser));
}

TEST_F(ShippedPage, AppWaitsForChineseTextsIfTheCurriculumIsChinese) {
  SetNetwork(app.browser, NetworkState::Slow);
  app.Open("tables");
  app.Tap("getStartedButton");
  app.WaitUntil([&] { return app.CanPress("signUp/baseView/form/nextButton"); }, "the sign-up does not come up");

  // Taps the Chinese curriculum if it's in the visible part of the list, or else scrolls on.
  auto tryToChooseChina = [&] {
    constexpr double listTop = 200, listBottom = 500;
    for (const Json& row : app.Find("label").Items()) {
      const double y = row.Get("y", 0.0);
      const bool isInList = y >= listTop && y <= listBottom;
      if (!isInList || !row.Get("text", "").starts_with("Chinese")) continue;
      app.browser.TouchAt(row.Get("x", 0.0), y);
      return true;
    }
    app.browser.Swipe(780, 480, -200);
    return false;
  };
  app.WaitUntil(tryToChooseChina, "the list doesn't reach China");
  app.Tap("signUp/baseView/form/nextButton");
  app.TapUntil("mainMenuButton", {});
  EXPECT_EQ(app.TextOf("learnButton"), "学习");
  EXPECT_TRUE(NeverStoodStill(app.browser));
}

// An old tablet is busy for seconds while the app starts, and can't receive any answers in that time.
TEST_F(ShippedPage, FrozenPageDoesntCountAsALostConnection) {
  const std::string backend = app.host.Address();
  app.host.On("GET", "/deployment.json", [backend](const HttpRequest&) {
    return HttpAnswer{.body = Json::Object({{"production", Json::Object({{"api", backend}})}}).Write()};
  });
  app.host.On("GET", "/api/checkconnection", [](const HttpRequest&) {
    return HttpAnswer{.body = "{}", .headers = {{"Access-Control-Allow-Origin", "*"}}, .delay = 0.1};
  });
  RunInNewPages(R"(
      const ask = fetch;
      window.fetch = (...request) => {
        if (String(request[0]).endsWith('/checkconnection')) setTimeout(() => {
          for (const end = performance.now() + 4000; performance.now() < end;);
          window.hasStoodStill = true;
        });
        return ask(...request);
      };)");
  app.Open("maths");
  app.WaitUntil([&] { return app.CanPress("loginButton"); }, "the first screen is not there");
  app.browser.WaitUntil("hasStoodStill");
  std::this_thread::sleep_for(std::chrono::seconds(1));  // until the app has received the answer
  EXPECT_FALSE(app.IsShown("offlineFlagButton"));
}
