// Tests the pages around the app, on a host that only serves files. A short script stands in for the program.
#include <gmock/gmock.h>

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
};

TEST_F(SiteTest, AllAppsWorkOfflineOnceOneWasOpened) {
  OpenFirst();
  host.SwitchOff();
  EXPECT_EQ(VersionOf("/maths/"), "1");
  EXPECT_EQ(VersionOf("/spell/"), "1");
  browser.Open(address + "/");
  EXPECT_THAT(browser.Text(), HasSubstr("Times Tables"));
}

TEST_F(SiteTest, NewVersionIsUsedFromTheNextStart) {
  OpenFirst();
  EXPECT_EQ(VersionOf("/maths/"), "1");
  Publish(2);
  EXPECT_EQ(FetchNewVersion(), "activated");
  EXPECT_THAT(browser.Evaluate("fetch('../kelvra.js').then(reply => reply.text())").As<std::string>(),
              HasSubstr("scriptVersion = 1;"));
  EXPECT_EQ(FetchLater("texts/Core Localizations/es-ES.txt"), "1");
  EXPECT_EQ(FetchLater("sounds/tune"), "failed");  // this version's tune no longer exists anywhere
  EXPECT_EQ(VersionOf("/maths/"), "2");
  EXPECT_EQ(FetchLater("sounds/tune"), "2");
  host.SwitchOff();
  EXPECT_EQ(VersionOf("/maths/"), "2");
  EXPECT_EQ(FetchLater("sounds/tune"), "2");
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
  browser.Send("Page.enable");
  browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", R"(
      const repeat = setInterval;
      window.setInterval = (call, time) => repeat(call, time / 5);
      window.Worker = class extends Worker {
        set onmessage(hear) {
          super.onmessage = event =>
            setTimeout(hear, event.data.content instanceof WebAssembly.Module ? 4000 : 0, event);
        }
      };)"}}));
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
  browser.WaitUntil("Module.arrived('/app/content/pictures/cake') === 1");
  EXPECT_EQ(browser.Evaluate("read('content/pictures/cake')"), Json("1"));
}

// Many hosts send one file after another. The page's clocks run faster here, so it gives up after 5 seconds of silence.
TEST_F(SiteTest, DownloadOnlyTimesOutIfNothingArrivesAtAll) {
  browser.Send("Page.enable");
  browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", R"(
      const repeat = setInterval;
      window.setInterval = (call, time) => repeat(call, time / 3);)"}}));
  const std::vector<std::string> files = {"parts/0.packed", "parts/1.packed"};
  for (const std::string& name : files) host.AnswerNext("GET", "/" + name, {.kind = HttpAnswer::Kind::Hang});
  browser.Open(address + "/maths/");
  browser.WaitUntil("document.querySelector('#cover button')");

  host.AnswerNext("GET", "/" + files[0], {.body = Read(files[0]), .delay = 3});
  host.AnswerNext("GET", "/" + files[1], {.body = Read(files[1]), .delay = 6});
  browser.Press("Try again");
  EXPECT_EQ(VersionOfOpenPage(), "1");
}

// The host gets a new version just after the app has started. The new version's worker then takes over the open page,
// too, which from then on only sees broken connections. The page's clocks run faster here.
TEST_F(SiteTest, TryAgainStartsTheNewVersionIfAnOldFileIsGone) {
  browser.Send("Page.enable");
  browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", R"(
      const wait = setTimeout, ask = fetch, {serviceWorker} = navigator, register = serviceWorker.register;
      const published = new Promise(done => { window.publish = done; });
      window.setTimeout = (call, time, ...given) => wait(call, time / 60, ...given);
      window.fetch = async (...request) => {
        if (String(request[0]).includes('parts/2')) await published;
        return ask(...request);
      };
      serviceWorker.register = async address => {
        await new Promise(done => { window.takeOver = done; });
        return register.call(serviceWorker, address);
      };)"}}));
  EXPECT_EQ(VersionOf("/maths/"), "1");

  Publish(2);
  browser.Evaluate("publish()");
  browser.WaitUntil("performance.getEntriesByType('resource').filter(({name}) => name.includes('parts/2')).length > 1");
  browser.Evaluate("takeOver()");
  browser.WaitUntil("navigator.serviceWorker.controller");
  browser.Evaluate("new Promise(done => setTimeout(done, 120000))");
  browser.WaitUntil("Module.arrived('/app/content/pictures/cake') < 1 && document.querySelector('#cover.says')");
  browser.Press("Try again");
  EXPECT_EQ(VersionOfOpenPage(), "2");
}

TEST_F(SiteTest, FilesLostOnTheDeviceAreDownloadedAgain) {
  for (const char* lost : {"kelvra.wasm", "parts/list.packed", "parts/1.packed", "kept.js"}) {
    SCOPED_TRACE(lost);
    OpenFirst();
    EXPECT_EQ(browser.Evaluate("caches.open('files').then(kept => kept.keys().then(all => Promise.all(all"
                               ".filter(file => file.url.includes('" +
                               std::string(lost) + "')).map(file => kept.delete(file))))).then(String)"),
              Json("true"));
    EXPECT_EQ(VersionOf("/maths/"), "1");
    browser.WaitUntil("Module.arrived('/app/content/pictures/cake') === 1");
    host.SwitchOff();  // by now, the device has the file again
    EXPECT_EQ(VersionOf("/maths/"), "1");
    browser.WaitUntil("Module.arrived('/app/content/pictures/cake') === 1");
    host.SwitchOn();
  }
}

// Newer browsers unpack and compile the program outside the page's own thread.
TEST_F(SiteTest, AnOldBrowserCompilesTheProgramOnThePage) {
  browser.Send("Page.enable");
  const char* withoutWorkers = "self.Worker = class { constructor() { setTimeout(() => this.onerror()); } }";
  const char* withoutUnpacking = "delete self.DecompressionStream";
  for (const char* script : {withoutWorkers, withoutUnpacking}) {
    SCOPED_TRACE(script);
    browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", script}}));
    EXPECT_EQ(VersionOf("/maths/"), "1");
  }
}

// The home page and the times tables app use the browser's language. The other three apps are always in English.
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

// Safari only keeps a child's work for good if the app is on the home screen.
TEST_F(SiteTest, HomePageAsksIPadUsersToAddItToTheHomeScreen) {
  browser.Send("Page.enable");
  for (const char* standalone : {"undefined", "true", "false"}) {
    browser.Send("Page.addScriptToEvaluateOnNewDocument",
                 Json::Object({{"source", "navigator.standalone = "s + standalone}}));
    browser.Open(address + "/");
    EXPECT_EQ(browser.Text().contains("add it to the home screen"), standalone == "false"s) << standalone;
  }
}

// In this test, the program reports what its page gives it, and sends messages to the surrounding page as the app does.
TEST_F(SiteTest, HomePageOffersFiveQuestionsAndThenOpensTheApp) {
  PublishProgram(R"(
    window.heard = [];
    addEventListener('message', event => heard.push(event.data.call));
    Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {}, writeFile: (name, text) => {
      if (name.endsWith('deployment.json')) window.pages = JSON.parse(text).embeddingPages;
    }}).then(() => parent.postMessage({call: 'Ready'}, '*'));)");
  browser.Open(address + "/");
  browser.Evaluate("document.querySelector('.try').click()");
  browser.WaitUntil("document.querySelector('iframe')?.contentWindow.heard?.[0] === 'NoLogin'");
  EXPECT_EQ(browser.Evaluate("document.querySelector('iframe').contentWindow.location.search").As<std::string>(),
            "?try");
  EXPECT_EQ(browser.Evaluate("document.querySelector('iframe').contentWindow.pages").Write(), "[\"" + address + "\"]");

  browser.Evaluate("history.back()");  // closes the app with the questions
  browser.WaitUntil("!document.querySelector('iframe')");
  browser.Evaluate("document.querySelector('.try').click()");
  browser.WaitUntil("document.querySelector('iframe')?.contentWindow.heard?.length");
  browser.Evaluate(
      "document.querySelector('iframe').contentWindow.eval(`parent.postMessage({call: 'TriggerModalOnWebpage'}, "
      "'*')`)");
  browser.WaitUntil("location.pathname === '/maths/' && window.pages");
  EXPECT_EQ(browser.Evaluate("pages").Size(), 0u);
}

TEST_F(SiteTest, PageOfAnotherOriginCannotControlTheApp) {
  PublishProgram(R"(
    Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {}, writeFile: (name, text) =>
      name.endsWith('deployment.json') && parent.postMessage(JSON.parse(text).embeddingPages, '*')});)");
  Write("stranger.html", R"(<script>addEventListener('message', event => window.pages = event.data)</script>
    <iframe src=")" + address +
                             R"(/maths/"></iframe>)");
  browser.Open(host.Address() + "/stranger.html");  // another origin, because 127.0.0.1 isn't the same as localhost
  browser.WaitUntil("window.pages");
  EXPECT_EQ(browser.Evaluate("pages").Size(), 0u);
}

// The list of services uses the same connections as the program, and arrives after it.
TEST_F(SiteTest, AppGetsTheListOfServicesEvenOnASlowNetwork) {
  PublishProgram(R"(
    Module.files({analyzePath: () => ({exists: false}), mkdirTree: () => {}, writeFile: (name, text) => {
      if (name.endsWith('deployment.json')) window.pages = JSON.parse(text).embeddingPages;
    }});)");
  Write("files.js", R"(
    const program = new Promise(done => setTimeout(done, 1000)), ask = fetch;
    window.fetch = (...request) => program.then(() => ask(...request));
    export const giveFiles = () => program, progress = () => 1;)");
  browser.Open(address + "/");
  // An earlier start may have stored an outdated list of services.
  browser.Evaluate("fetch('deployment.json').then(() => localStorage.setItem('hosts', '{}'))");
  Write("deployment.json", R"({"embeddingPages": ["https://school.example"]})");
  browser.Open(address + "/maths/");
  browser.WaitUntil("window.pages");
  EXPECT_EQ(browser.Evaluate("pages").Write(), R"(["https://school.example"])");
}
