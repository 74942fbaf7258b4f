// Going from one product's page to another's keeps a child signed in, unless somebody else may have the tablet by then.
#include "ShippedPage.h"
#include "support/backend/FakeBackend.h"

namespace {

class OtherProducts : public ShippedPage {
 protected:
  FakeBackend backend{[](const std::string& fault) { ADD_FAILURE() << "wrong request: " << fault; }};
  const std::string samInTables =
      backend.Address() + "/tables/#switchapp?user_type=student&username=sam7&api_token=token-101";

  OtherProducts() {
    backend.SetState(101, R"({"universal":{"countryCode":"eng"}})");
    app.browser.Send("Emulation.setTouchEmulationEnabled", Json::Object({{"enabled", true}}));
  }

  void GoToMaths() {
    app.TapUntil("appButtonsContainer/maths", {"switchAppButton", "mainMenuButton"});
    app.Tap("appButtonsContainer/maths");
  }
};

}  // namespace

// A page takes over the child if it opens within a minute of the tap. Its program may arrive much later, as long as
// nobody has put the device away in the meantime.
TEST_F(OtherProducts, KeepAChildSignedInOnlyIfOpenedRightAfterTheTap) {
  // Holds back the maths program until the test calls sendProgram(). While a device sleeps, the time of day (Date)
  // continues, but the page's own clock (performance) doesn't.
  RunInNewPages(R"(
      const ask = fetch;
      const passTwoMinutes = clocks => clocks.forEach(clock => {
        const now = clock.now.bind(clock);
        clock.now = () => now() + 120000;
      });
      window.fetch = async (...request) => {
        if (location.pathname === '/maths/' && /kelvra.packed/.test(request[0]))
          await new Promise(done => { window.sendProgram = done; });
        return ask(...request);
      };)");
  struct Case {
    const char *description, *scriptBeforeTap, *scriptDuringLoad;
    bool staysSignedIn;
  };
  const char* const lookElsewhere = R"(for (const value of [true, false]) {
      Object.defineProperty(document, 'hidden', {value, configurable: true});
      document.dispatchEvent(new Event('visibilitychange'));
    })";
  const Case cases[] = {
      {"the tap was 61 seconds ago", "const now = Date.now; Date.now = () => now() - 61000", "", false},
      {"somebody looks elsewhere", "", lookElsewhere, false},
      {"the device sleeps", "", "passTwoMinutes([Date])", false},
      {"the network is slow", "", "passTwoMinutes([Date, performance])", true}};
  for (const auto& [description, scriptBeforeTap, scriptDuringLoad, staysSignedIn] : cases) {
    SCOPED_TRACE(description);
    app.browser.Open("about:blank");
    app.browser.Open(samInTables);
    app.WaitUntil([&] { return app.CanPress("mainMenuButton"); }, "Sam is not signed in");

    app.browser.Evaluate(scriptBeforeTap);
    GoToMaths();
    app.browser.WaitUntil("location.pathname === '/maths/' && window.Page && window.sendProgram");
    app.browser.Evaluate(scriptDuringLoad);
    app.browser.Evaluate("sendProgram()");
    app.WaitUntil([&] { return app.CanPress("mainMenuButton") || app.CanPress("loginButton"); },
                  "maths does not start");
    EXPECT_EQ(app.CanPress("mainMenuButton"), staysSignedIn);
  }
}

// A tab in the background may not notice until much later that another page has handed over a child. By then, only a
// link in the address still counts, such as from an email.
TEST_F(OtherProducts, TabFromTheBackgroundSignsNobodyIn) {
  // The other pages are in a dialog of this tab, one after the other, because the test can tap an app there.
  auto openOtherPage = [this](const std::string& address) {
    app.browser.Evaluate(R"(document.body.insertAdjacentHTML('beforeend', `<dialog open><iframe src=")" + address +
                         R"(" style="position: fixed; inset: 0; width: 100%; height: 100%"></iframe></dialog>`))");
  };
  // If maths is opened while this tab has it open, the other page hands its link over to this tab, and says so.
  auto closeOtherPageOnceItHasHandedOver = [this] {
    app.browser.WaitUntil("document.querySelector('iframe').contentDocument.querySelector('#cover.says')");
    app.browser.Evaluate("document.querySelector('dialog').remove()");
  };
  app.browser.Open(backend.Address() + "/maths/");
  app.WaitUntil([this] { return app.CanPress("loginButton"); }, "the first screen is not there");
  // This tab only notices 61 seconds later what it's handed, which is too late for a child.
  app.browser.Evaluate("const now = Date.now; Date.now = () => now() + 61000");

  openOtherPage(samInTables);
  GoToMaths();
  closeOtherPageOnceItHasHandedOver();
  openOtherPage(backend.Address() + "/maths/#classcode");
  closeOtherPageOnceItHasHandedOver();
  app.WaitUntil([this] { return app.CanPress("newPupilButton"); }, "nobody is asked for the class");
  EXPECT_EQ(backend.ReceivedBodies("authenticatestudent").size(), 1);  // only the sign-in in times tables
}
