// What a tablet takes away while a child plays: the graphics, or a touch.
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
};

}  // namespace

TEST_F(ShippedTablet, WithoutGraphicsThePageLoadsItselfAnewOnceItIsLookedAt) {
  GetStarted("tables");
  TakeGraphics();
  WaitForNewPage();
  WaitForApp();
  app.browser.Picture("page-drawn-anew");

  app.browser.Send("Target.createTarget", Json::Object({{"url", "about:blank"}}));
  app.browser.WaitUntil("document.hidden");
  TakeGraphics();
  std::this_thread::sleep_for(std::chrono::seconds(1));
  EXPECT_EQ(app.browser.Evaluate("window.isOld"), Json(true));
  app.browser.Send("Page.bringToFront");
  WaitForNewPage();

  // Again so soon: it would go on for ever.
  TakeGraphics();
  app.browser.WaitUntil("document.querySelector('#message').textContent");
  EXPECT_EQ(app.browser.Text("#message"), "I can’t draw in this browser. Please ask a grown-up to try another one.");
  app.browser.Picture("page-cannot-draw");
  app.browser.Press("Try again");
  WaitForApp();
}

// A child's palm, or a gesture of the system.
TEST_F(ShippedTablet, ATouchThatIsTakenBackTypesNothing) {
  app.Open("tables", "?try=4");
  app.WaitUntil([this] { return app.CanPress("Digits1/1"); }, "there is no question");
  const Json key = app.Find("Digits1/1")[size_t(0)];
  Touch("touchStart", Json::List({Json::Object({{"x", key["x"]}, {"y", key["y"]}})}));
  Touch("touchCancel", Json::List());
  app.Tap("Digits1/2");
  app.WaitUntil([this] { return app.TextOf("answerLabel").ends_with("2"); }, "nothing is typed");
  EXPECT_EQ(app.TextOf("answerLabel"), "2");
}
