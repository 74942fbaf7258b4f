// Tests the app inside another page, and the bridge between the two.
#include <cmath>
#include <thread>

#include "ShippedPage.h"
#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "support/backend/FakeBackend.h"

namespace {

// A visitor opens some questions to try, in a frame on the home page.
class ShippedHomePage : public ShippedPage {
 protected:
  ShippedHomePage() { app.browser.Open(app.address); }

  void TryTimesTables() {
    app.browser.Evaluate(R"((() => {
      const link = document.querySelector('a.try[href^=tables]');
      link.href = 'tables/?try=4';  // with questions for this school year
      link.click();
    })())");
  }
  void AnswerNextQuestion() {
    const std::map<std::string, std::string> answers = {{"6 × ? = 54", "9"}, {"7 × 6 =", "42"},
                                                        {"9 × 8 =", "72"},   {"70, 63, ?, 49", "56"},
                                                        {"63 ÷ 9 =", "7"},   {"12 × 12 =", "144"}};
    app.WaitUntil([&] { return answers.contains(app.TextOf("questionLabel")); }, "there is no question");
    AnswerOnKeypad(answers.at(app.TextOf("questionLabel")));
  }
};

}  // namespace

TEST_F(ShippedHomePage, VisitorCanTryQuestionsWhileTheAppIsOpenInAnotherPage) {
  app.browser.Evaluate(
      "document.body.append(Object.assign(document.createElement('iframe'), {name: 'other', src: 'tables/'}))");
  app.browser.WaitUntil("frames.other.Module?.calledRun");

  TryTimesTables();
  for (int question = 0; question < 5; ++question) AnswerNextQuestion();
  EXPECT_EQ(app.TextOf("labelScore"), "5 / 5");
  app.browser.Picture("page-tried");

  app.Tap("startLearningButton");
  app.browser.WaitUntil("location.pathname === '/tables/'");
  app.Tap("getStartedButton");
}

// Some pages have scripts that send messages to every frame, and not always in JSON.
TEST_F(ShippedHomePage, MessagesForOthersDontDisturbTheAppInAFrame) {
  TryTimesTables();
  app.browser.Evaluate("setInterval(() => document.querySelector('dialog iframe')?.contentWindow.postMessage(1n), 20)");
  AnswerNextQuestion();
}

TEST_F(ShippedHomePage, FrameHasNoBrightLineAtItsEdge) {
  TryTimesTables();
  const Json frame = app.browser.Evaluate("document.querySelector('dialog iframe').getBoundingClientRect().toJSON()");
  for (const char* side : {"width", "height"})
    EXPECT_EQ(std::fmod(frame.Get(side, 0.5), 1), 0) << side << " isn't a whole number of pixels";
}

namespace {

// Uses the page from docs/embedding.md exactly as it is there, as a school's page on another site. It signs Sam in.
class ShippedEmbedding : public testing::Test {
 protected:
  FakeBackend backend{[](const std::string& fault) { ADD_FAILURE() << "wrong request: " << fault; }};
  Browser browser{{.width = 1280, .height = 900}};
  std::string school;

  ShippedEmbedding() {
    backend.SetState(101, R"({"universal":{"countryCode":"eng"}})");
    const std::string site = backend.Address();
    const std::string port = site.substr(site.rfind(':'));
    school = "http://localhost" + port;  // to the browser, this is another site

    std::string page = Files::Read("docs/embedding.md").value();
    page = page.substr(page.find("<!doctype"));
    page = page.substr(0, page.find("```"));
    page = Chars::ReplaceAll(page, "https://learn.example", site);
    page = Chars::ReplaceAll(page, "token of sam7", "token-101");
    backend.server.On("GET", "/school", [page](const HttpRequest&) {
      return HttpAnswer{.body = page, .headers = {{"Content-Type", "text/html"}}};
    });
    backend.server.On("GET", "/favicon.ico", [](const HttpRequest&) { return HttpAnswer{.status = 404}; });
  }

  // Sets the only site whose pages may control the app.
  void Allow(const std::string& embeddingPage) {
    backend.server.On("GET", "/deployment.json", [embeddingPage](const HttpRequest&) {
      return HttpAnswer{.body = Json::Object({{"embeddingPages", Json::List({embeddingPage})}}).Write()};
    });
  }
  void WaitUntilAppHasStarted() {
    auto hasStarted = [this] {
      return std::ranges::any_of(backend.server.Requests(),
                                 [](const HttpRequest& request) { return request.path.ends_with("/checkconnection"); });
    };
    for (int i = 0; i < 1200 && !hasStarted(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
    ASSERT_TRUE(hasStarted());
  }
  void WaitUntilSamIsLearning() {
    browser.WaitUntil("document.querySelector('#news').textContent === 'Sam is learning.'");
  }
};

}  // namespace

TEST_F(ShippedEmbedding, OnlyAllowedPagesCanSignAChildIn) {
  Allow("https://another-school.example");
  browser.Open(school + "/school");
  const std::string signSamIn = "tell('WebLogin', {username: 'sam7', apiToken: 'token-101', userType: 4})";
  browser.Evaluate("setInterval(() => " + signSamIn + ", 100)");  // without waiting until the app asks for it
  ASSERT_NO_FATAL_FAILURE(WaitUntilAppHasStarted());
  std::this_thread::sleep_for(std::chrono::seconds(4));  // would be enough to sign Sam in
  EXPECT_TRUE(backend.ReceivedBodies("authenticatestudent").empty());
  EXPECT_EQ(browser.Text("#news"), "Hello!") << "the page's text before the app tells it anything";

  Allow(school);
  browser.Open(school + "/school");
  WaitUntilSamIsLearning();
  browser.Picture("page-in-a-frame");
}

TEST_F(ShippedEmbedding, ClickedAppGetsTheKeyboard) {
  Allow(school);
  browser.Open(school + "/school");
  WaitUntilSamIsLearning();
  browser.ClickAt(640, 700);  // in the middle of the frame
  browser.WaitUntil("document.activeElement.matches('iframe')");
}
