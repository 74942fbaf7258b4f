// Tests web pages that the app opens in their own tabs.
#include "ShippedPage.h"

// Imitates Safari, which only lets a page open a tab while it handles a click, or up to a second later in an animation
// frame that it requested while handling the click. Pages can't ask in advance whether a tab may open.
static constexpr char opensLikeSafari[] = R"(
  const ask = requestAnimationFrame;
  let click = -Infinity;  // time of the click that led to the code that runs now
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

TEST_F(ShippedPage, WebPageOpensEvenIfTabsNeedAClick) {
  app.host.On("GET", "/deployment.json", [](const HttpRequest&) {
    return HttpAnswer{.body = R"({"production": {"students": "pupils.example"}})"};
  });
  RunInNewPages(opensLikeSafari);
  app.Open("tables");
  for (const char* name : {"loginButton", "studentButton", "signInWithGoogleButton"}) app.Tap(name);
  app.browser.WaitUntil("opened.length");

  // Safari refuses to open a tab too long after the click, for example if the app has waited for a reply.
  app.browser.Evaluate("patience = 0");
  app.Tap("signInWithAppleButton");
  app.browser.WaitUntil("document.querySelector('.card')");
  app.browser.Picture("page-offers-a-web-page");
  EXPECT_EQ(app.browser.Evaluate("[...opened, document.querySelector('.card a').href]"),
            Json::List({"https://pupils.example/sso/initiate/google/tables",
                        "https://pupils.example/sso/initiate/apple/tables"}));

  auto closeCardByTapBesideIt = [this] {
    app.browser.TouchAt(20, 300);  // the first tap may still be meant for the app
    return app.browser.Evaluate("!document.querySelector('.card')") == Json(true);
  };
  app.WaitUntil(closeCardByTapBesideIt, "the card stays");
  app.Tap("backButton");
}
