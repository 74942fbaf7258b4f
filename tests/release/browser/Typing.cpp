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
  void CopyElsewhere(const std::string& text) {  // as in another app
    app.browser.Send("Browser.grantPermissions",
                     Json::Object({{"permissions", Json::List({"clipboardReadWrite", "clipboardSanitizedWrite"})}}));
    app.browser.Evaluate("navigator.clipboard.writeText(" + Json(text).Write() + ")");
  }
  void MoveToPassword() {
    app.browser.PressKey("Tab");
    app.browser.WaitUntil("document.activeElement === document.body");
  }
  void PressWithControl(char letter) {
    struct BrowserKey {
      std::string key, code;
      int virtualKeyCode;
    };
    auto sendKey = [this](const char* type, const BrowserKey& key, int modifiers) {
      app.browser.Send("Input.dispatchKeyEvent", Json::Object({{"type", type},
                                                               {"key", key.key},
                                                               {"code", key.code},
                                                               {"windowsVirtualKeyCode", key.virtualKeyCode},
                                                               {"modifiers", modifiers}}));
    };
    const char capital = char(std::toupper(letter));
    const BrowserKey letterKey = {std::string(1, letter), std::string("Key") + capital, capital};
    const BrowserKey controlKey = {"Control", "ControlLeft", 17};
    constexpr int noModifier = 0, controlModifier = 2;
    sendKey("rawKeyDown", controlKey, controlModifier);
    sendKey("rawKeyDown", letterKey, controlModifier);
    sendKey("keyUp", letterKey, controlModifier);
    sendKey("keyUp", controlKey, noModifier);
    // The app handles keys in its next frame, and nobody presses the next ones sooner.
    app.browser.Evaluate("new Promise(done => setTimeout(done, 100))");
  }
  void WaitForText(const std::string& field, const std::string& text) {
    app.WaitUntil([&] { return app.TextOf(field) == text; }, field + " says " + app.TextOf(field));
  }
};

}  // namespace

// The hidden text field must lose the focus immediately, or it would swallow what's typed until the next frame.
TEST_F(ShippedTyping, PasswordFieldGetsTheKeyboardImmediatelyOnAComputer) {
  OpenLogin(/*hasTouch=*/false);
  app.browser.Evaluate(R"(
    window.next = new Promise(done => new MutationObserver(() => {
      if (Typing.field.style.display === 'none') done(document.activeElement.tagName);
    }).observe(Typing.field, {attributes: true})), 0)");
  app.browser.PressKey("Tab");
  EXPECT_EQ(app.browser.Evaluate("next"), Json("BODY"));
}

// A finger that slides along the space bar moves the caret in the page's hidden field. That field never has the name,
// but only two dots, so that there's something to delete. The caret has to stay behind them.
TEST_F(ShippedTyping, MovingTheCaretWithTheSpaceBarDoesntGarbleTheText) {
  OpenLogin(/*hasTouch=*/true);
  Type("sa");
  app.browser.Evaluate("Typing.field.setSelectionRange(0, 1), new Promise(done => setTimeout(done, 200))");
  Type("m");
  WaitForText("username", "sam");
}

TEST_F(ShippedTyping, TextIsPastedThatWasLastCutOrCopiedElsewhere) {
  const std::string placeholder = "Username";
  OpenLogin(/*hasTouch=*/false);
  CopyElsewhere("sam\n");
  PressWithControl('v');
  WaitForText("username", "sam");

  PressWithControl('a');
  PressWithControl('x');
  WaitForText("username", placeholder);
  PressWithControl('v');
  PressWithControl('v');
  WaitForText("username", "samsam");

  MoveToPassword();
  CopyElsewhere("kites42");
  PressWithControl('v');
  WaitForText("password", "•••••••");
}

TEST_F(ShippedTyping, PasswordCanBeReplacedButNotCopied) {
  OpenLogin(/*hasTouch=*/false);
  MoveToPassword();
  CopyElsewhere("kites42");
  PressWithControl('v');
  WaitForText("password", "•••••••");

  CopyElsewhere("words");
  PressWithControl('a');
  PressWithControl('c');
  PressWithControl('x');
  EXPECT_EQ(app.browser.Evaluate("navigator.clipboard.readText()"), Json("words"));
  PressWithControl('v');
  WaitForText("password", "•••••");
}

TEST_F(ShippedTyping, CmdASelectsAllOnAMac) {
  OpenLogin(/*hasTouch=*/false);
  Type("sam");
  // While Cmd is held, browsers don't report that a letter key was released. By default, they would also select
  // everything in the page's hidden field.
  constexpr int cmdModifier = 4;
  app.browser.Send("Input.dispatchKeyEvent", Json::Object({{"type", "rawKeyDown"},
                                                           {"key", "a"},
                                                           {"code", "KeyA"},
                                                           {"windowsVirtualKeyCode", 65},
                                                           {"modifiers", cmdModifier},
                                                           {"commands", Json::List({"selectAll"})}}));
  Type("mia");
  WaitForText("username", "mia");
}
