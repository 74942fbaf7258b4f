// If a device is left overnight, somebody else may use it the next day. Browsers don't report that it has slept.
#include "ShippedPage.h"
#include "support/backend/FakeBackend.h"

class ShippedToASchool : public ShippedPage {
 protected:
  FakeBackend backend{[](const std::string& fault) { ADD_FAILURE() << "wrong request: " << fault; }};

  void SignSamIn() {
    backend.SetState(101, R"({"universal":{"countryCode":"eng"}})");
    app.browser.Send("Emulation.setTouchEmulationEnabled", Json::Object({{"enabled", true}}));
    app.browser.Open("about:blank");
    app.browser.Open(backend.Address() + "/tables/#switchapp?user_type=student&username=sam7&api_token=token-101");
    app.WaitUntil([&] { return app.CanPress("mainMenuButton"); }, "Sam is not signed in");
  }
};

// On Windows, the page's own clock continues while the laptop is closed. Elsewhere, only the time of day does.
TEST_F(ShippedToASchool, LastPupilIsSignedOutWhenTheLaptopIsOpenedTheNextDay) {
  for (const std::string movedClocks : {"[Date]", "[Date, performance]"}) {
    SCOPED_TRACE(movedClocks);
    SignSamIn();
    app.browser.Evaluate("for (const clock of " + movedClocks + R"() {
      const now = clock.now.bind(clock);
      clock.now = () => now() + 10 * 3600 * 1000;
    })");
    app.WaitUntil([&] { return app.CanPress("password/inputField"); }, "Sam is still signed in");
  }
}

// A child opens another of our apps, and puts the tablet away before the page has loaded.
TEST_F(ShippedToASchool, PageLoadedInTheBackgroundSignsNobodyIn) {
  RunInNewPages(R"(
      const hide = value => Object.defineProperty(document, 'hidden', {value, configurable: true});
      if (location.pathname === '/maths/') {
        hide(true);
        addEventListener('load', () => setTimeout(() => {
          hide(false);
          document.dispatchEvent(new Event('visibilitychange'));
        }, 1000));
      })");
  SignSamIn();
  app.TapUntil("appButtonsContainer/maths", {"switchAppButton", "mainMenuButton"});
  app.Tap("appButtonsContainer/maths");
  app.browser.WaitUntil("location.pathname === '/maths/'");
  app.WaitUntil([&] { return app.CanPress("mainMenuButton") || app.CanPress("loginButton"); }, "maths does not start");
  EXPECT_FALSE(app.CanPress("mainMenuButton"));
}
