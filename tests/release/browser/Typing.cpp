// What is typed into the page, at a computer and on a phone.
#include "ShippedPage.h"

namespace {

class ShippedTyping : public ShippedPage {
 protected:
  void OpenLogin(bool hasTouch) {
    app.host.On("GET", "/deployment.json",
                [](const HttpRequest&) { return HttpAnswer{.body = R"({"hasAccounts": true})"}; });
    app.hasTouch = hasTouch;
    app.Open("tables");
    for (const char* name : {"loginButton", "studentButton", "username/inputField"}) app.Tap(name);
    app.browser.WaitUntil("document.activeElement === Typing.field");
  }
  void Type(const std::string& text) { app.browser.Send("Input.insertText", Json::Object({{"text", text}})); }
  void Expect(const std::string& field, const std::string& text) {
    app.WaitUntil([&] { return app.TextOf(field) == text; }, field + " says " + app.TextOf(field));
  }
};

}  // namespace

// A hidden field would keep the keyboard until the next picture, and swallow what is typed.
TEST_F(ShippedTyping, OnAComputerAPasswordGetsTheKeyboardAtOnce) {
  OpenLogin(false);
  app.browser.Evaluate(R"(
    window.next = new Promise(done => new MutationObserver(() => {
      if (Typing.field.style.display === 'none') done(document.activeElement.tagName);
    }).observe(Typing.field, {attributes: true})), 0)");
  app.browser.PressKey("Tab");
  EXPECT_EQ(app.browser.Evaluate("next"), Json("BODY"));
}

TEST_F(ShippedTyping, AFingerOnTheSpaceBarDoesNotGarbleTheText) {
  OpenLogin(true);
  Type("sa");
  app.browser.Evaluate("Typing.field.setSelectionRange(0, 1), new Promise(done => setTimeout(done, 200))");
  Type("m");
  Expect("username", "sam");
}
