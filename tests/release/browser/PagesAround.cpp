// Tests the app inside another page, and the bridge between the two.
#include <cmath>
#include <thread>

#include "ShippedPage.h"
#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "support/backend/FakeBackend.h"

// The home page opens the app with some questions to try, while another page has the app open with a child's work.
TEST_F(ShippedPage, VisitorCanTryQuestionsWhileTheAppIsOpenInAnotherPage) {
  app.browser.Open(app.address);
  app.browser.Evaluate(R"(
      document.body.append(Object.assign(document.createElement('iframe'), {name: 'other', src: 'tables/'}));
      const link = document.querySelector('a.try[href^=tables]');
      link.href = 'tables/?try=4')");
  app.browser.WaitUntil("frames.other.Module?.calledRun");
  app.browser.Evaluate("link.click()");
  // Some pages have scripts that send messages to every frame, and not always in JSON.
  app.browser.Evaluate("setInterval(() => document.querySelector('dialog iframe')?.contentWindow.postMessage(1n), 20)");
  // With a fractional size, there would be a bright line at the app's edge.
  const Json frame = app.browser.Evaluate("document.querySelector('dialog iframe').getBoundingClientRect().toJSON()");
  for (const char* side : {"width", "height"}) EXPECT_EQ(std::fmod(frame.Get(side, 0.5), 1), 0) << side;

  const std::map<std::string, std::string> answers = {{"6 × ? = 54", "9"}, {"7 × 6 =", "42"}, {"70, 63, ?, 49", "56"},
                                                      {"9 × 8 =", "72"},   {"63 ÷ 9 =", "7"}, {"12 × 12 =", "144"}};
  for (int question = 0; question < 5; ++question) {
    app.WaitUntil([&] { return answers.contains(app.TextOf("questionLabel")); }, "there is no question");
    AnswerOnKeypad(answers.at(app.TextOf("questionLabel")));
  }
  EXPECT_EQ(app.TextOf("labelScore"), "5 / 5");
  app.browser.Picture("page-tried");
  app.Tap("startLearningButton");
  app.browser.WaitUntil("location.pathname === '/tables/'");
  app.Tap("getStartedButton");
}

// Uses the page from docs/embedding.md exactly as it is there.
TEST(ShippedEmbedding, OnlyAllowedPagesCanSignAChildIn) {
  FakeBackend backend([](const std::string& fault) { ADD_FAILURE() << "wrong request: " << fault; });
  backend.SetState(101, R"({"universal":{"countryCode":"eng"}})");
  const std::string site = backend.Address();
  const std::string port = site.substr(site.rfind(':'));
  const std::string school = "http://localhost" + port;  // to the browser, this is another site

  std::string page = Files::Read("docs/embedding.md").value();
  page = page.substr(page.find("<!doctype"));
  page = page.substr(0, page.find("```"));
  page = Chars::ReplaceAll(page, "https://learn.example", site);
  page = Chars::ReplaceAll(page, "token of sam7", "token-101");
  backend.server.On("GET", "/school", [&](const HttpRequest&) {
    return HttpAnswer{.body = page, .headers = {{"Content-Type", "text/html"}}};
  });
  backend.server.On("GET", "/favicon.ico", [](const HttpRequest&) { return HttpAnswer{.status = 404}; });
  std::string allowedSite = "https://another-school.example";
  backend.server.On("GET", "/deployment.json", [&](const HttpRequest&) {
    return HttpAnswer{.body = Json::Object({{"embeddingPages", Json::List({allowedSite})}}).Write()};
  });

  auto appHasStarted = [&] {
    return std::ranges::any_of(backend.server.Requests(),
                               [](const HttpRequest& request) { return request.path.ends_with("/checkconnection"); });
  };

  Browser browser({.width = 1280, .height = 900});
  browser.Open(school + "/school");
  browser.Evaluate("setInterval(() => tell('WebLogin', {username: 'sam7', apiToken: 'token-101', userType: 4}), 100)");
  for (int i = 0; i < 1200 && !appHasStarted(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
  ASSERT_TRUE(appHasStarted());
  std::this_thread::sleep_for(std::chrono::seconds(4));  // would be enough to sign Sam in
  EXPECT_TRUE(backend.ReceivedBodies("authenticatestudent").empty());
  EXPECT_EQ(browser.Text("#news"), "Hello!");

  backend.server.With([&] { allowedSite = school; });
  browser.Open(school + "/school");
  browser.WaitUntil("document.querySelector('#news').textContent === 'Sam is learning.'");
  browser.Picture("page-in-a-frame");
  browser.ClickAt(640, 700);
  browser.WaitUntil("document.activeElement.matches('iframe')");  // the app in the frame has the keyboard now
}
