// The pages around the app, as a host of plain files has them. A few lines stand in for the program.
#include <gmock/gmock.h>

#include "engine/storage/Files.h"
#include "services/Site.h"
#include "support/TemporaryFolder.h"
#include "support/backend/HttpServer.h"
#include "support/browser/Browser.h"

using testing::HasSubstr;

class SiteTest : public testing::Test {
 protected:
  TemporaryFolder folder, content;
  HttpServer host;
  Browser browser;
  // 127.0.0.1 is where the local services answer. Nothing is kept there.
  const std::string address = "http://localhost" + host.Address().substr(std::string("http://127.0.0.1").size());

  void SetUp() override {
    host.On("GET", "/", [this](const HttpRequest& request) {
      const auto file = Services::AnswerFile({.method = "GET", .path = request.path}, {.site = folder.path});
      return file ? HttpAnswer{.body = file->body, .headers = {{"Content-Type", file->contentType}}}
                  : HttpAnswer{.status = 404};
    });
    Publish(1);
  }

  void Write(const std::string& name, const std::string& content) {
    ASSERT_TRUE(Files::Write(folder.path / name, content));
  }
  static std::string Program(int version) {
    return "window.version = " + std::to_string(version) +
           "; Module._AppListens = () => 1; Module.postRun.forEach(call => call())";
  }
  void Run(const std::string& tool) {
    ASSERT_EQ(std::system(("tools/browser/" + tool + " " + folder.path.string()).c_str()), 0);
  }
  void Publish(int version) {
    ASSERT_TRUE(Files::Write(content.path / "content/index", ""));
    Run("pack " + content.path.string());
    Write("kelvra.packed", "");
    Write("kelvra.js", Program(version));
    Run("make-pages");
    Write("files.js", "export const giveFiles = () => {}, progress = () => 1;");
    Run("make-worker");
  }

  void OpenFirst() {
    browser.Open(address + "/maths/");
    browser.WaitUntil("navigator.serviceWorker.controller");
  }
  int VersionOf(const std::string& page) {
    browser.Open(address + page);
    browser.WaitUntil("window.version && document.querySelector('#cover.gone')");
    return browser.Evaluate("version").As(0);
  }
  // As the browser does when an app is opened or shown again. Gives what became of the new version.
  std::string FetchNewVersion() {
    return browser
        .Evaluate(
            R"(navigator.serviceWorker.getRegistration().then(all => all.update()).then(all => new Promise(end => {
          const next = all.installing || all.waiting || all.active;
          const look = () => ['activated', 'redundant'].includes(next.state) && end(next.state);
          next.onstatechange = look;
          look();
        })))")
        .As<std::string>();
  }
  std::string ProgramOfOpenPage() {
    return browser.Evaluate("fetch('../kelvra.js').then(reply => reply.text())").As<std::string>();
  }
};

TEST_F(SiteTest, AllAppsOpenWithoutANetworkOnceOneWasOpened) {
  OpenFirst();
  host.SwitchOff();
  EXPECT_EQ(VersionOf("/maths/"), 1);
  EXPECT_EQ(VersionOf("/spell/"), 1);
  browser.Open(address + "/");
  EXPECT_THAT(browser.Text(), HasSubstr("Times Tables"));
}

TEST_F(SiteTest, ANewVersionBeginsAtTheNextStart) {
  OpenFirst();
  Publish(2);
  EXPECT_EQ(FetchNewVersion(), "activated");
  EXPECT_EQ(ProgramOfOpenPage(), Program(1));
  EXPECT_EQ(VersionOf("/maths/"), 2);
  host.SwitchOff();
  EXPECT_EQ(VersionOf("/maths/"), 2);
}

TEST_F(SiteTest, AVersionThatTheHostHasOnlyHalfOfNeverBegins) {
  OpenFirst();
  Publish(3);
  Write("kelvra.js", Program(2));
  EXPECT_EQ(FetchNewVersion(), "redundant");
  EXPECT_EQ(VersionOf("/maths/"), 1);
}

// The program tells what its page gives it, and speaks to the page around it as the app does.
TEST_F(SiteTest, TheFirstPageDirectsFiveQuestionsAndLeadsOnToTheApp) {
  Write("kelvra.js", R"(
    Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {},
      writeFile: (name, text) => window.pages = JSON.parse(text).embeddingPages});
    window.heard = [];
    addEventListener('message', event => heard.push(event.data.call));
    parent.postMessage({call: 'Ready'}, '*');)");
  browser.Open(address + "/");
  browser.Evaluate("document.querySelector('.try').click()");
  browser.WaitUntil("document.querySelector('iframe')?.contentWindow.heard?.[0] === 'NoLogin'");
  EXPECT_EQ(browser.Evaluate("document.querySelector('iframe').contentWindow.location.search").As<std::string>(),
            "?try");
  EXPECT_EQ(browser.Evaluate("document.querySelector('iframe').contentWindow.pages").Write(), "[\"" + address + "\"]");

  browser.Evaluate("history.back()");  // closes it
  browser.WaitUntil("!document.querySelector('iframe')");
  browser.Evaluate("document.querySelector('.try').click()");
  browser.WaitUntil("document.querySelector('iframe')?.contentWindow.heard?.length");
  browser.Evaluate(
      "document.querySelector('iframe').contentWindow.eval(`parent.postMessage({call: 'TriggerModalOnWebpage'}, "
      "'*')`)");
  browser.WaitUntil("location.pathname === '/maths/' && window.pages");
  EXPECT_EQ(browser.Evaluate("pages").Size(), 0u);
}

TEST_F(SiteTest, APageOfAnotherOriginMayNotDirectTheApp) {
  Write("kelvra.js", R"(
    Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {}, writeFile: (name, text) =>
      name.endsWith('deployment.json') && parent.postMessage(JSON.parse(text).embeddingPages, '*')});)");
  Write("stranger.html", R"(<script>addEventListener('message', event => window.pages = event.data)</script>
    <iframe src=")" + address +
                             R"(/maths/"></iframe>)");
  browser.Open(host.Address() + "/stranger.html");  // 127.0.0.1 is not localhost
  browser.WaitUntil("window.pages");
  EXPECT_EQ(browser.Evaluate("pages").Size(), 0u);
}

// They come over the same connections as the program, and behind it.
TEST_F(SiteTest, OnASlowNetworkTheAppStillHearsOfItsServices) {
  Write("deployment.json", R"({"embeddingPages": ["https://school.example"]})");
  Write("files.js", R"(
    const program = new Promise(done => setTimeout(done, 1000)), ask = fetch;
    window.fetch = (...request) => program.then(() => ask(...request));
    export const giveFiles = () => program, progress = () => 1;)");
  Write("kelvra.js", R"(
    Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {}, writeFile: (name, text) => {
      if (name.endsWith('deployment.json')) window.pages = JSON.parse(text).embeddingPages;
    }});)");
  browser.Open(address + "/");
  browser.Evaluate("localStorage.setItem('hosts', '{}')");  // of an earlier start
  browser.Open(address + "/maths/");
  browser.WaitUntil("window.pages");
  EXPECT_EQ(browser.Evaluate("pages").Write(), R"(["https://school.example"])");
}
