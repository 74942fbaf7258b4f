// Tests what a tablet takes away while a child plays (the graphics, or a touch), and the keyboard that it brings up.
#include <chrono>
#include <thread>

#include "ShippedPage.h"

namespace {

class ShippedTablet : public ShippedPage {
 protected:
  void TakeGraphics() {
    app.browser.Evaluate(
        "window.isOld = true, canvas.getContext('webgl').getExtension('WEBGL_lose_context').loseContext()");
  }
  void WaitForNewPage() { app.browser.WaitUntil("!window.isOld && window.Module?.calledRun"); }
  void WaitForApp() {
    app.WaitUntil([this] { return app.CanPress("mainMenuButton"); }, "the child's first screen is not there");
  }
  void Touch(const std::string& type, const Json& points) {
    app.browser.Send("Input.dispatchTouchEvent", Json::Object({{"type", type}, {"touchPoints", points}}));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  // Types on the device's keyboard, which only appears for an input field in the page.
  void TypeInto(const std::string& name, const std::string& text) {
    app.Tap(name);
    app.browser.WaitUntil("document.activeElement.tagName === 'INPUT'");
    app.browser.Send("Input.insertText", Json::Object({{"text", text}}));
  }
};

}  // namespace

TEST_F(ShippedTablet, PageReloadsAfterLosingItsGraphics) {
  GetStarted("tables");
  TakeGraphics();
  WaitForNewPage();
  WaitForApp();
  app.browser.Picture("page-drawn-anew");
}

TEST_F(ShippedTablet, HiddenPageOnlyReloadsOnceItIsVisible) {
  GetStarted("tables");
  app.browser.Send("Target.createTarget", Json::Object({{"url", "about:blank"}}));
  app.browser.WaitUntil("document.hidden");
  TakeGraphics();
  std::this_thread::sleep_for(std::chrono::seconds(1));
  EXPECT_EQ(app.browser.Evaluate("window.isOld"), Json(true)) << "a hidden page mustn't reload";
  app.browser.Send("Page.bringToFront");
  WaitForNewPage();
}

// Otherwise, it might go on forever.
TEST_F(ShippedTablet, PageStopsReloadingIfItLosesItsGraphicsAgainTooSoon) {
  GetStarted("tables");
  TakeGraphics();
  WaitForNewPage();
  TakeGraphics();
  app.browser.WaitUntil("document.querySelector('#message').textContent");
  EXPECT_EQ(app.browser.Text("#message"), "I can’t draw in this browser. Please ask a grown-up to try another one.");
  app.browser.Picture("page-cannot-draw");
  app.browser.Press("Try again");
  WaitForApp();
}

// The system cancels a touch if it was the child's palm, or part of a system gesture.
TEST_F(ShippedTablet, CancelledTouchTypesNothing) {
  app.Open("tables", "?try=4");
  app.WaitUntil([this] { return app.CanPress("Digits1/1"); }, "there is no question");
  const Json key = app.Find("Digits1/1")[size_t(0)];
  Touch("touchStart", Json::List({Json::Object({{"x", key["x"]}, {"y", key["y"]}})}));
  Touch("touchCancel", Json::List());
  app.Tap("Digits1/2");
  app.WaitUntil([this] { return app.TextOf("answerLabel").ends_with("2"); }, "nothing is typed");
  EXPECT_EQ(app.TextOf("answerLabel"), "2");
}

// Reports need accounts. The app only has them at 127.0.0.1, where it expects the local services.
TEST_F(ShippedTablet, DevicesKeyboardIsThereForAReportButNotForTheKeypad) {
  const std::string questionWithKeypad = "?--style&eqn";
  app.browser.Send("Emulation.setTouchEmulationEnabled", Json::Object({{"enabled", true}}));
  app.browser.Open(app.host.Address() + "/tables/" + questionWithKeypad);
  app.Tap("drawer/tab");
  app.Tap("reportQuestionButton");
  TypeInto("parentalGate/modal/messages/boxes", CodeOfGate());
  app.Tap("parentalGate/modal/buttons/primaryButton");
  TypeInto("reportQuestionModal/modal/messages/customInputField/inputField", "It is 7");
  app.WaitUntil([this] { return app.CanPress("reportQuestionModal/modal/buttons/primaryButton"); }, "nothing is typed");
  app.browser.Picture("page-report");

  app.Tap("reportQuestionModal/modal/closeButton");
  app.Tap("Digits1/1");
  EXPECT_EQ(app.browser.Evaluate("document.activeElement.tagName"), "BODY") << "the device's keyboard is still there";
}
