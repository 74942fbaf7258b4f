// Web pages that the app opens in tabs of their own.
#include "ShippedPage.h"

// As Safari does, which a page can't ask: only within a click, or in frames that were asked for there, for a second.
static constexpr char opensLikeSafari[] = R"(
  const ask = requestAnimationFrame;
  let click = -Infinity;  // that led to what runs now
  for (const kind of ['click', 'touchend', 'keydown']) addEventListener(kind, () => { click = performance.now(); }, true);
  window.requestAnimationFrame = run => {
    const asked = click;
    return ask(time => {
      click = asked;
      run(time);
      click = -Infinity;
    });
  };
  window.opened = [];
  window.patience = 1000;
  window.open = address => performance.now() < click + patience ? opened.push(address) && {} : null;
)";

TEST_F(ShippedPage, AWebPageOpensAlsoWhereTabsNeedAClick) {
  app.host.On("GET", "/deployment.json", [](const HttpRequest&) {
    return HttpAnswer{.body = R"({"production": {"students": "pupils.example"}})"};
  });
  app.browser.Send("Page.enable");
  app.browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", opensLikeSafari}}));
  app.Open("tables");
  for (const char* name : {"loginButton", "studentButton", "signInWithGoogleButton"}) app.Tap(name);
  app.browser.WaitUntil("opened.length");

  // Too late, such as after an answer of the services.
  app.browser.Evaluate("patience = 0");
  app.Tap("signInWithAppleButton");
  app.browser.WaitUntil("document.querySelector('.card')");
  app.browser.Picture("page-offers-a-web-page");
  EXPECT_EQ(app.browser.Evaluate("[...opened, document.querySelector('.card a').href]"),
            Json::List({"https://pupils.example/sso/initiate/google/tables",
                        "https://pupils.example/sso/initiate/apple/tables"}));
  auto isClosedBeside = [this] {
    app.browser.TouchAt(20, 300);  // at first it may still be meant for the app
    return app.browser.Evaluate("!document.querySelector('.card')") == Json(true);
  };
  app.WaitUntil(isClosedBeside, "the card stays");
  app.Tap("backButton");
}
