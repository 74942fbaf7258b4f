// Tests the pages around the app, on a host that only serves files. A short script stands in for the program.
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "engine/storage/Files.h"
#include "support/SiteHost.h"
#include "support/TemporaryFolder.h"
#include "support/browser/Browser.h"

using testing::HasSubstr;
using namespace std::string_literals;

// Stands in for the program: reads its files as the app does, and starts when it has them all. The script, the program
// and the content each contain their version. `version` is that number, or lists the numbers if they're mixed.
static constexpr char programScript[] = R"(
  const versions = [scriptVersion], makeFolder = () => ({node_ops: {mknod: makeFolder}}), app = makeFolder();
  const read = name => new TextDecoder().decode(
    name.split('/').reduce((folder, part) => folder.node_ops.lookup(folder, part), app).contents);
  let waiting = 1;
  Object.assign(Module, {
    FS: {mkdir: () => {}, lookupPath: () => ({node: app})},
    addRunDependency: () => ++waiting,
    removeRunDependency: () => {
      if (--waiting) return;
      versions.push(+read('content/documents/words'));
      window.version = [...new Set(versions)].join(' and ');
      Module._AppIsInteractive = () => 1;
      Module.postRun.forEach(call => call());
    },
  });
  Module.preRun();
  Module.instantiateWasm({}, program => {
    versions.push(+Object.keys(program.exports)[0]);
    Module.removeRunDependency();
  });
)";
// Returns a program with an empty memory, which has the version as its name.
static std::string Program(int version) {
  return "\0asm\1\0\0\0\5\3\1\0\0\7\5\1\1"s + std::to_string(version) + "\2\0"s;
}

class SiteTest : public testing::Test {
 protected:
  TemporaryFolder folder, content;
  SiteHost host{folder.path};
  Browser browser;
  const std::string address = host.address;

  void SetUp() override { Publish(1); }

  void Write(const std::string& name, const std::string& content) {
    ASSERT_TRUE(Files::Write(folder.path / name, content));
  }
  std::string Read(const std::string& name) { return Files::Read(folder.path / name).value_or(""); }
  void Run(const std::string& command) {
    ASSERT_EQ(std::system(("SITE=" + folder.path.string() + "; " + command).c_str()), 0);
  }
  void Publish(int version) {
    const std::string text = std::to_string(version);
    ASSERT_TRUE(Files::Write(content.path / "content/index", "sound\tMusic/Tune\tsounds/tune"));
    for (const char* name : {"documents/words", "pictures/cake", "sounds/tune", "texts/Core Localizations/es-ES.txt",
                             "databases/questionsMaths.db"})
      ASSERT_TRUE(Files::Write(content.path / "content" / name, text));
    Run("tools/browser/pack " + content.path.string() + " $SITE");
    Write("kelvra", Program(version));
    Run("gzip -nfS .packed $SITE/kelvra");
    Write("pako_inflate.min.js", Files::Read("/usr/share/nodejs/pako/dist/pako_inflate.min.js").value());
    PublishProgram("const scriptVersion = " + text + ";" + programScript);
  }
  void PublishProgram(const std::string& script) {
    Write("kelvra.js", script);
    Run("tools/browser/make-pages $SITE");
    Run("tools/browser/make-worker $SITE");
  }

  // Runs a script at the beginning of every page that's opened from now on.
  void AddStartScript(const std::string& script) {
    browser.Send("Page.enable");
    browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", script}}));
  }

  void OpenFirst() {
    browser.Open(address + "/maths/");
    browser.WaitUntil("navigator.serviceWorker.controller");
  }
  std::string VersionOf(const std::string& page) {
    browser.Open(address + page);
    return VersionOfOpenPage();
  }
  std::string VersionOfOpenPage() {
    browser.WaitUntil("window.version && document.querySelector('#cover.gone')");
    return browser.Evaluate("version").As<std::string>();
  }
  // Does what the browser does when an app is opened or shown again. Returns the new worker's final state.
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
  // Gets a file that the app loads later, such as a song or a language. Returns the file's version, or "failed".
  std::string FetchLater(const std::string& file) {
    const std::string state = "Module.laterArrived('/app/content/" + file + "')";
    browser.WaitUntil("window.state = " + state);
    return browser.Evaluate("state === 1 ? read('content/" + file + "') : 'failed'").As<std::string>();
  }
  // Waits for a picture that the app only fetches after its start. It's in parts/2, and needs parts/1, too.
  void WaitForPicture() { browser.WaitUntil("Module.arrived('/app/content/pictures/cake') === 1"); }
  // Deletes a file that the service worker has stored on the device.
  void LoseFile(const std::string& name) {
    const Json deleted = browser.Evaluate(
        "caches.open('files').then(async kept => {"
        "  const files = (await kept.keys()).filter(file => file.url.includes('" +
        name +
        "'));"
        "  return Promise.all(files.map(file => kept.delete(file)));"
        "})");
    ASSERT_EQ(deleted.Write(), "[true]") << "one file must be deleted";
  }
};

TEST_F(SiteTest, AllAppsWorkOfflineOnceOneWasOpened) {
  OpenFirst();
  host.SwitchOff();
  EXPECT_EQ(VersionOf("/maths/"), "1");
  EXPECT_EQ(VersionOf("/spell/"), "1");
  browser.Open(address + "/");
  EXPECT_THAT(browser.Text(), HasSubstr("Times Tables"));
}

// The device has all languages from the beginning, but each song is only fetched when it's played.
TEST_F(SiteTest, NewVersionIsUsedFromTheNextStart) {
  const std::string spanish = "texts/Core Localizations/es-ES.txt", song = "sounds/tune";
  OpenFirst();
  EXPECT_EQ(VersionOf("/maths/"), "1");

  Publish(2);
  EXPECT_EQ(FetchNewVersion(), "activated");
  EXPECT_THAT(browser.Evaluate("fetch('../kelvra.js').then(reply => reply.text())").As<std::string>(),
              HasSubstr("scriptVersion = 1;"));
  EXPECT_EQ(FetchLater(spanish), "1");
  EXPECT_EQ(FetchLater(song), "failed") << "the old song no longer exists anywhere";

  EXPECT_EQ(VersionOf("/maths/"), "2");
  EXPECT_EQ(FetchLater(song), "2");
  host.SwitchOff();
  EXPECT_EQ(VersionOf("/maths/"), "2");
  EXPECT_EQ(FetchLater(song), "2");
}

TEST_F(SiteTest, IncompleteNewVersionIsNeverUsed) {
  OpenFirst();
  const std::string oldScript = Read("kelvra.js");
  Publish(2);
  Write("kelvra.js", oldScript);
  EXPECT_EQ(FetchNewVersion(), "redundant");
  EXPECT_EQ(VersionOf("/maths/"), "1");
}

// The host still has the old version of one file. The browser caches that under the new version's address.
TEST_F(SiteTest, FirstVisitDuringAnUploadNeverMixesVersions) {
  std::vector<std::pair<std::string, std::string>> outdatedFiles;
  for (const char* name : {"kelvra.js", "kelvra.packed", "parts/list.packed", "parts/0.packed"})
    outdatedFiles.emplace_back(name, Read(name));
  // Many hosts send their home page if a file is missing.
  outdatedFiles.emplace_back("kelvra.packed", Read("index.html"));

  Publish(2);
  for (const auto& [name, outdatedContent] : outdatedFiles) {
    SCOPED_TRACE(name);
    const std::string latestContent = Read(name);
    Write(name, outdatedContent);
    browser.Open(address + "/maths/");
    browser.WaitUntil("document.querySelector('#cover button')");

    Write(name, latestContent);
    browser.Press("Try again");
    EXPECT_EQ(VersionOfOpenPage(), "2");

    // The next round must be a first visit again, so this also removes the site's worker, once it has arrived.
    browser.WaitUntil("navigator.serviceWorker.controller");
    browser.Open("about:blank");
    browser.Send("Storage.clearDataForOrigin", Json::Object({{"origin", address}, {"storageTypes", "all"}}));
    browser.Send("Network.clearBrowserCache");
  }
}

// Hosts send their home page if the list of services is missing, and older versions stored that.
TEST_F(SiteTest, HomePageIsNotMistakenForTheListOfServices) {
  browser.Open(address + "/");
  browser.Evaluate("localStorage.setItem('hosts', '<!doctype html>')");
  EXPECT_EQ(VersionOf("/maths/"), "1");
}

// One copy of the site is in a subfolder of the other.
TEST_F(SiteTest, TwoCopiesOnOneHostLeaveEachOthersFilesAlone) {
  Run("cp -r $SITE $SITE.copy && mv $SITE.copy $SITE/copy");
  const std::vector<std::string> copies = {"/", "/copy/"};
  for (const std::string& copy : copies) {
    browser.Open(address + copy + "maths/");
    browser.WaitUntil("navigator.serviceWorker.controller?.scriptURL === '" + address + copy + "worker.js'");
  }
  for (const std::string& copy : copies) EXPECT_EQ(VersionOf(copy + "maths/"), "1") << copy;
  host.SwitchOff();
  for (const std::string& copy : copies) EXPECT_EQ(VersionOf(copy + "maths/"), "1") << copy << " offline";
}

// The page mustn't give up if the program takes a long time to compile. In this test, that's 20 seconds by the page's
// clocks, which run faster.
TEST_F(SiteTest, SlowDeviceCanStartOffline) {
  OpenFirst();
  host.SwitchOff();
  AddStartScript(R"(
      const repeat = setInterval;
      window.setInterval = (call, time) => repeat(call, time / 5);
      window.Worker = class extends Worker {
        set onmessage(hear) {
          super.onmessage = event =>
            setTimeout(hear, event.data.content instanceof WebAssembly.Module ? 4000 : 0, event);
        }
      };)");
  EXPECT_EQ(VersionOf("/maths/"), "1");
}

TEST_F(SiteTest, MissingScriptCanBeRetried) {
  Run("mv $SITE/cover.js $SITE/away");
  browser.Open(address + "/maths/");
  browser.WaitUntil("document.querySelector('#cover button')");
  Run("mv $SITE/away $SITE/cover.js");
  browser.Press("Try again");
  EXPECT_EQ(VersionOfOpenPage(), "1");
}

// The first attempts may fail, for example if a tablet has lost its network for some seconds.
TEST_F(SiteTest, InterruptedDownloadIsRetried) {
  for (const std::string name : {"kelvra.packed", "parts/0.packed", "parts/2.packed"})
    for (int tries = 0; tries < 3; ++tries)
      host.AnswerNext("GET", "/" + name, {.body = Read(name), .kind = HttpAnswer::Kind::CutOff});
  EXPECT_EQ(VersionOf("/maths/"), "1");
  WaitForPicture();
  EXPECT_EQ(browser.Evaluate("read('content/pictures/cake')"), Json("1"));
}

// Many hosts send one file after another. The page's clocks run faster here, so it gives up after 5 seconds of silence.
TEST_F(SiteTest, DownloadOnlyTimesOutIfNothingArrivesAtAll) {
  AddStartScript(R"(
      const repeat = setInterval;
      window.setInterval = (call, time) => repeat(call, time / 3);)");
  const std::vector<std::string> files = {"parts/0.packed", "parts/1.packed"};
  for (const std::string& name : files) host.AnswerNext("GET", "/" + name, {.kind = HttpAnswer::Kind::Hang});
  browser.Open(address + "/maths/");
  browser.WaitUntil("document.querySelector('#cover button')");

  host.AnswerNext("GET", "/" + files[0], {.body = Read(files[0]), .delay = 3});
  host.AnswerNext("GET", "/" + files[1], {.body = Read(files[1]), .delay = 6});
  browser.Press("Try again");
  EXPECT_EQ(VersionOfOpenPage(), "1");
}

// The host gets a new version just after the app has started, when parts/2 is still missing. The new version's worker
// then takes over the open page, too, which from then on only sees broken connections. The page's clocks run 60 times
// as fast.
TEST_F(SiteTest, TryAgainStartsTheNewVersionIfAnOldFileIsGone) {
  AddStartScript(R"(
      const wait = setTimeout, ask = fetch, {serviceWorker} = navigator, register = serviceWorker.register;
      const mayDownload = new Promise(done => { window.letDownloadBegin = done; });
      const mayTakeOver = new Promise(done => { window.letWorkerTakeOver = done; });
      window.setTimeout = (call, time, ...given) => wait(call, time / 60, ...given);
      window.fetch = async (...request) => {
        if (String(request[0]).includes('parts/2')) await mayDownload;
        return ask(...request);
      };
      serviceWorker.register = async address => {
        await mayTakeOver;
        return register.call(serviceWorker, address);
      };)");
  EXPECT_EQ(VersionOf("/maths/"), "1");

  // The page gets the new file instead of its own, even when it asks again without the browser's cache.
  Publish(2);
  browser.Evaluate("letDownloadBegin()");
  browser.WaitUntil("performance.getEntriesByType('resource').filter(({name}) => name.includes('parts/2')).length > 1");

  browser.Evaluate("letWorkerTakeOver()");
  browser.WaitUntil("navigator.serviceWorker.controller");
  // The page tries again every minute, so it has done so after two.
  browser.Evaluate("new Promise(done => setTimeout(done, 120000))");

  // The page only offers "Try again" once the app needs a picture from the missing file.
  browser.WaitUntil("Module.arrived('/app/content/pictures/cake') < 1 && document.querySelector('#cover.says')");
  browser.Press("Try again");
  EXPECT_EQ(VersionOfOpenPage(), "2");
}

TEST_F(SiteTest, FilesLostOnTheDeviceAreDownloadedAgain) {
  // The page reads the other files with kept.js.
  for (const char* lost : {"kelvra.wasm", "parts/list.packed", "parts/1.packed", "kept.js"}) {
    SCOPED_TRACE(lost);
    OpenFirst();
    LoseFile(lost);
    EXPECT_EQ(VersionOf("/maths/"), "1");
    WaitForPicture();

    host.SwitchOff();  // by now, the device has the file again
    EXPECT_EQ(VersionOf("/maths/"), "1");
    WaitForPicture();
    host.SwitchOn();
  }
}

// Newer browsers unpack and compile the program in a worker, outside the page's own thread.
TEST_F(SiteTest, AppStartsInABrowserWhoseWorkersFail) {
  AddStartScript(R"(
      window.Worker = class {
        constructor() { setTimeout(() => this.onerror()); }
        postMessage() {}
        terminate() {}
      };)");
  EXPECT_EQ(VersionOf("/maths/"), "1");
  browser.WaitUntil("navigator.serviceWorker.controller");
  EXPECT_EQ(VersionOf("/maths/"), "1") << "with the files on the device";
}

TEST_F(SiteTest, AppStartsInABrowserThatCannotUnpackFiles) {
  AddStartScript("delete self.DecompressionStream");
  EXPECT_EQ(VersionOf("/maths/"), "1");
  browser.WaitUntil("navigator.serviceWorker.controller");
  EXPECT_EQ(VersionOf("/maths/"), "1") << "with the files on the device";
}

// The home page and the times tables app use the browser's language. The other three apps are always in English. There
// are no texts in traditional Chinese, which people read in Taiwan (zh-TW).
TEST_F(SiteTest, HomePageUsesTheLanguageOfTimesTables) {
  struct Case {
    const char *language, *heading, *maths, *tables;
  };
  const Case cases[] = {{"es-MX", "¿Qué aprendemos hoy?", "Maths", "Tablas"},
                        {"zh-CN", "今天学什么？", "Maths", "乘法口诀"},
                        {"zh-TW", "What shall we learn?", "Maths", "Times Tables"},
                        {"en-US", "What shall we learn?", "Math", "Times Tables"}};
  const Json userAgent = browser.Evaluate("navigator.userAgent");
  for (const auto& [language, heading, maths, tables] : cases) {
    SCOPED_TRACE(language);
    browser.Send("Emulation.setUserAgentOverride",
                 Json::Object({{"userAgent", userAgent}, {"acceptLanguage", language}}));
    browser.Open(address + "/");
    EXPECT_EQ(browser.Text("h1"), heading);
    EXPECT_EQ(browser.Text("#maths h2"), maths);
    EXPECT_EQ(browser.Text("#tables h2"), tables);
  }
}

// Safari only keeps a child's work for good if the app is on the home screen. On an iPad, it sets navigator.standalone,
// which is true if the page was opened from there. Other browsers don't have it.
TEST_F(SiteTest, HomePageAsksIPadUsersToAddItToTheHomeScreen) {
  for (const char* standalone : {"undefined", "true", "false"}) {
    AddStartScript("navigator.standalone = "s + standalone);
    browser.Open(address + "/");
    EXPECT_EQ(browser.Text().contains("add it to the home screen"), standalone == "false"s) << standalone;
  }
}

// The program in these tests only reports what its page tells it: which pages may control the app, and the calls from a
// page around it. The app's file deployment.json lists the site's services, and the pages that may control the app.
class AppInAPageTest : public SiteTest {
 protected:
  void SetUp() override {
    SiteTest::SetUp();
    PublishProgram(R"(
      window.calls = [];
      addEventListener('message', event => calls.push(event.data.call));
      Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {}, writeFile: (name, text) => {
        if (name.endsWith('deployment.json')) window.pagesInControl = JSON.parse(text).embeddingPages;
      }}).then(() => parent.postMessage({call: 'Ready', pagesInControl}, '*'));)");
  }

  // Opens "Try five questions", which shows the app in a frame on the home page.
  void TryQuestions() {
    browser.Evaluate("document.querySelector('.try').click()");
    browser.WaitUntil("(window.app = document.querySelector('iframe')?.contentWindow)?.calls?.length");
  }
};

TEST_F(AppInAPageTest, HomePageOffersQuestionsWithoutLogin) {
  browser.Open(address + "/");
  TryQuestions();
  EXPECT_EQ(browser.Evaluate("app.location.search").As<std::string>(), "?try");
  EXPECT_EQ(browser.Evaluate("app.calls[0]").As<std::string>(), "NoLogin");
}

TEST_F(AppInAPageTest, BackClosesTheQuestions) {
  browser.Open(address + "/");
  TryQuestions();
  browser.Evaluate("history.back()");
  browser.WaitUntil("!document.querySelector('iframe')");
  TryQuestions();  // and they can be opened again
}

TEST_F(AppInAPageTest, TwoTapsOnCloseOnlyCloseTheQuestions) {
  browser.Open(address + "/maths/");  // the page that the visitor came from
  browser.Open(address + "/");
  TryQuestions();
  browser.Evaluate("for (const tap of [1, 2]) document.querySelector('dialog button').click()");
  browser.WaitUntil("!document.querySelector('iframe')");
  std::this_thread::sleep_for(std::chrono::milliseconds(500));  // enough to go back again
  EXPECT_EQ(browser.Address(), address + "/");
}

TEST_F(AppInAPageTest, WholeAppOpensAfterTheQuestions) {
  browser.Open(address + "/");
  TryQuestions();
  // The app sends this call when a visitor wants to go on.
  browser.Evaluate("app.eval(`parent.postMessage({call: 'TriggerModalOnWebpage'}, '*')`)");
  browser.WaitUntil("location.pathname === '/maths/' && window.pagesInControl");
}

TEST_F(AppInAPageTest, OnlyTheHomePageCanControlTheApp) {
  browser.Open(address + "/");
  TryQuestions();
  EXPECT_EQ(browser.Evaluate("app.pagesInControl").Write(), "[\"" + address + "\"]");

  browser.Open(address + "/maths/");
  browser.WaitUntil("window.pagesInControl");
  EXPECT_EQ(browser.Evaluate("pagesInControl").Write(), "[]") << "there's no page around the app";

  Write("stranger.html",
        "<script>addEventListener('message', event => window.answer = event.data)</script>"
        "<iframe src=\"" +
            address + "/maths/\"></iframe>");
  browser.Open(host.Address() + "/stranger.html");  // another origin, because 127.0.0.1 isn't the same as localhost
  browser.WaitUntil("window.answer");
  EXPECT_EQ(browser.Evaluate("answer.pagesInControl").Write(), "[]") << "the page around the app is a stranger's";
}

// The site's list of services, deployment.json, uses the same connections as the program, and arrives after it.
TEST_F(AppInAPageTest, AppGetsTheListOfServicesEvenOnASlowNetwork) {
  // Stands in for the download of the program: for a second, no other file arrives.
  Write("files.js", R"(
    const program = new Promise(done => setTimeout(done, 1000)), ask = fetch;
    window.fetch = (...request) => program.then(() => ask(...request));
    export const giveFiles = () => program, progress = () => 1;)");

  // On an earlier visit, the site had no list yet. Since then, the browser's cache says that there's no such file, and
  // the app has stored an empty list as 'hosts'. It must use neither of them once the site has a list.
  browser.Open(address + "/");
  browser.Evaluate("fetch('deployment.json').then(() => localStorage.setItem('hosts', '{}'))");
  const std::string pagesInNewList = R"(["https://school.example"])";
  Write("deployment.json", R"({"embeddingPages": )" + pagesInNewList + "}");

  browser.Open(address + "/maths/");
  browser.WaitUntil("window.pagesInControl");
  EXPECT_EQ(browser.Evaluate("pagesInControl").Write(), pagesInNewList);
}
