// Tests typing and pasting into the page, on a computer and on a phone.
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
  void PressWithControl(char letter) {
    constexpr int control = 2;
    const std::string key(1, letter);
    auto press = [this](const std::string& type, const std::string& key, const std::string& place, int code, int held) {
      app.browser.Send(
          "Input.dispatchKeyEvent",
          Json::Object(
              {{"type", type}, {"key", key}, {"code", place}, {"windowsVirtualKeyCode", code}, {"modifiers", held}}));
    };
    const std::string place = std::string("Key") + char(std::toupper(letter));
    press("rawKeyDown", "Control", "ControlLeft", 17, control);
    for (const char* type : {"rawKeyDown", "keyUp"}) press(type, key, place, std::toupper(letter), control);
    press("keyUp", "Control", "ControlLeft", 17, 0);
    // The app handles keys in its next frame, and nobody presses the next ones sooner.
    app.browser.Evaluate("new Promise(done => setTimeout(done, 100))");
  }
  void Expect(const std::string& field, const std::string& text) {
    app.WaitUntil([&] { return app.TextOf(field) == text; }, field + " says " + app.TextOf(field));
  }
};

}  // namespace

// The hidden text field must lose the focus immediately, or it would swallow what's typed until the next frame.
TEST_F(ShippedTyping, PasswordFieldGetsTheKeyboardImmediatelyOnAComputer) {
  OpenLogin(false);
  app.browser.Evaluate(R"(
    window.next = new Promise(done => new MutationObserver(() => {
      if (Typing.field.style.display === 'none') done(document.activeElement.tagName);
    }).observe(Typing.field, {attributes: true})), 0)");
  app.browser.PressKey("Tab");
  EXPECT_EQ(app.browser.Evaluate("next"), Json("BODY"));
}

TEST_F(ShippedTyping, MovingTheCaretWithTheSpaceBarDoesntGarbleTheText) {
  OpenLogin(true);
  Type("sa");
  app.browser.Evaluate("Typing.field.setSelectionRange(0, 1), new Promise(done => setTimeout(done, 200))");
  Type("m");
  Expect("username", "sam");
}

TEST_F(ShippedTyping, LatestCopiedTextIsPasted) {
  app.browser.Send("Browser.grantPermissions",
                   Json::Object({{"permissions", Json::List({"clipboardReadWrite", "clipboardSanitizedWrite"})}}));
  auto copyElsewhere = [this](const std::string& text) {
    app.browser.Evaluate("navigator.clipboard.writeText(" + Json(text).Write() + ")");
  };
  OpenLogin(false);
  copyElsewhere("sam\n");
  PressWithControl('v');
  Expect("username", "sam");
  PressWithControl('a');
  PressWithControl('x');
  Expect("username", "Username");
  for (int i = 0; i < 2; i++) PressWithControl('v');
  Expect("username", "samsam");

  app.browser.PressKey("Tab");
  app.browser.WaitUntil("document.activeElement === document.body");
  copyElsewhere("kites42");
  PressWithControl('v');
  Expect("password", "•••••••");
  copyElsewhere("words");
  PressWithControl('a');
  for (const char letter : {'c', 'x'}) PressWithControl(letter);
  EXPECT_EQ(app.browser.Evaluate("navigator.clipboard.readText()"), Json("words")) << "passwords can't be copied";
  PressWithControl('v');
  Expect("password", "•••••");
}

TEST_F(ShippedTyping, CmdASelectsAllOnAMac) {
  OpenLogin(false);
  Type("sam");
  // While Cmd is held, browsers don't report that a letter key was released. By default, they would also select
  // everything in the page's hidden field.
  app.browser.Send("Input.dispatchKeyEvent", Json::Object({{"type", "rawKeyDown"},
                                                           {"key", "a"},
                                                           {"code", "KeyA"},
                                                           {"windowsVirtualKeyCode", 65},
                                                           {"modifiers", 4},
                                                           {"commands", Json::List({"selectAll"})}}));
  Type("mia");
  Expect("username", "mia");
}
