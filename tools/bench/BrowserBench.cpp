// Measures the app as a web page, in Chromium without a GPU. Uses whatever ./run --browser has built last, if anything.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "services/program/WebServer.h"
#include "tests/support/AppInBrowser.h"
#include "tests/support/TemporaryFolder.h"

namespace {

// Counts the frames in which the page draws on its canvas, and notes when the child first sees one. Until then, the
// page's cover hides the app.
constexpr char countPictures[] = R"(
  window.pictures = {count: 0, first: 0};
  const look = () => {
    if (document.querySelector('#cover.gone')) return pictures.first = performance.now();
    pictures.covered = performance.now();
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
  let draws = false;
  const count = () => {
    draws = false;
    pictures.count++;
  };
  for (const {prototype} of [WebGLRenderingContext, WebGL2RenderingContext]) {
    for (const name of ['drawArrays', 'drawElements']) {
      const draw = prototype[name];
      prototype[name] = function (...words) {
        if (!draws) requestAnimationFrame(count);
        draws = true;
        draw.apply(this, words);
      };
    }
  })";

void CountPictures(Browser& browser) {
  browser.Send("Page.enable");
  browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", countPictures}}));
}

// A child at home. The site's worker keeps the app on the device.
struct BenchedVisit : AppInBrowser {
  double OpenToFirstPicture() {
    CountPictures(browser);
    Open("maths");
    browser.WaitUntil("pictures.first");
    return browser.Evaluate("pictures.first").As(0.0);
  }
  // Taps through the first screens, as a guest. From then on, the app opens in the learning zone.
  void GetStarted() { TapUntil("mainMenuButton", {"getStartedButton", "signUp/baseView/form/nextButton"}); }
  // Opens the app again, as on another day.
  double OpenAgain() {
    browser.WaitUntil("navigator.serviceWorker.controller");
    std::this_thread::sleep_for(std::chrono::seconds(2));  // until everything is stored and nothing is busy
    browser.KillAndRestart();
    return OpenToFirstPicture();
  }
};

void BrowserFirstPicture(benchmark::State& state) {
  for (auto _ : state) state.counters["ms"] = BenchedVisit().OpenToFirstPicture();
}

void BrowserFirstPictureOfALaterStart(benchmark::State& state) {
  BenchedVisit visit;
  visit.OpenToFirstPicture();
  for (auto _ : state) state.counters["ms"] = visit.OpenAgain();
}

void BrowserFirstPictureOfTheZone(benchmark::State& state) {
  BenchedVisit visit;
  visit.OpenToFirstPicture();
  visit.GetStarted();
  for (auto _ : state) state.counters["ms"] = visit.OpenAgain();
}

void BrowserLoadsForTheFirstScreen(benchmark::State& state) {
  BenchedVisit visit;
  for (auto _ : state) visit.OpenToFirstPicture();
  state.counters["MB"] = visit.browser
                             .Evaluate(R"(performance.getEntriesByType('resource')
    .filter(file => file.startTime < pictures.covered).reduce((all, file) => all + file.encodedBodySize, 0) / 1e6)")
                             .As(0.0);
}

// Opens any scene, which the page only allows on a developer's own machine.
struct BenchedPage {
  TemporaryFolder folder;
  Services::Service service{{.folder = folder.path}};
  Services::WebServer server{service, 0};
  Browser browser;

  BenchedPage() { CountPictures(browser); }
  double Number(const std::string& script) { return browser.Evaluate(script).As(0.0); }
  void OpenScene(const std::string& product, const std::string& scene, std::chrono::seconds wait) {
    browser.Open(server.Address() + "/" + product + "/?--dev&--scene&" + scene);
    browser.WaitUntil("pictures.first");
    std::this_thread::sleep_for(wait);
  }
};

// Moves a finger around on the canvas for three seconds. Returns the mean time from one picture to the next, in
// milliseconds. The pictures are counted by the script `countPictures`.
constexpr char millisecondsPerPictureWhileDragging[] = R"(new Promise(done => {
    const start = performance.now(), before = pictures.count, length = 3000;
    const send = (kind, past) => Module.canvas.dispatchEvent(new MouseEvent(kind,
      {bubbles: true, buttons: 1, clientX: 640 + 300 * Math.sin(past / 300), clientY: 400 + 200 * Math.sin(past / 300)}));
    const move = () => {
      const past = performance.now() - start;
      send(past < length ? 'mousemove' : 'mouseup', past);
      if (past < length) requestAnimationFrame(move);
      else done(past / (pictures.count - before));
    };
    send('mousedown', 0);
    move();
  }))";

void BrowserScrollsZone(benchmark::State& state) {
  BenchedPage page;
  page.OpenScene("maths", "MainMenu", std::chrono::seconds(8));
  for (auto _ : state) state.counters["ms"] = page.Number(millisecondsPerPictureWhileDragging);
}

// Doesn't use the first screen, because its characters blink.
void BrowserPicturesAtRest(benchmark::State& state) {
  BenchedPage page;
  page.OpenScene("maths", "NetworkDiagnostics", std::chrono::seconds(15));  // until everything has come to rest
  const double before = page.Number("pictures.count");
  for (auto _ : state) std::this_thread::sleep_for(std::chrono::seconds(5));
  state.counters["pictures"] = page.Number("pictures.count") - before;
}

bool IsPageProcess(const std::filesystem::path& processFolder) {
  std::ifstream file(processFolder / "cmdline");
  std::stringstream command;
  command << file.rdbuf();
  return command.str().contains("--type=renderer");
}

double MegabytesOfProcess(const std::filesystem::path& processFolder) {
  constexpr std::string_view memory = "RssAnon:";
  std::ifstream status(processFolder / "status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with(memory)) return std::stod(line.substr(memory.size())) / 1024;
  return 0;
}

// Returns how much memory all page processes below this process use.
double MegabytesOfPages(int process) {
  const std::string id = std::to_string(process);
  const std::filesystem::path folder = "/proc/" + id;
  double megabytes = IsPageProcess(folder) ? MegabytesOfProcess(folder) : 0;
  std::ifstream children(folder / "task" / id / "children");
  for (int child; children >> child;) megabytes += MegabytesOfPages(child);
  return megabytes;
}

// Only opens the scenes that need the most memory: those with many pictures, or a world of their own.
void BrowserMemoryOfTheLargestScene(benchmark::State& state) {
  double most = 0;
  for (auto _ : state) {
    for (const auto& [product, scene] : std::vector<std::pair<std::string, std::string>>{{"maths", "MainMenu"},
                                                                                         {"maths", "Questions"},
                                                                                         {"maths", "Pet"},
                                                                                         {"english", "MyTravels"},
                                                                                         {"tables", "Panda"},
                                                                                         {"spell", "Wizard"},
                                                                                         {"spell", "Muddle"}}) {
      BenchedPage page;  // a new browser each time, or it would still hold what the last scene has left behind
      page.OpenScene(product, scene, std::chrono::seconds(5));
      most = std::max(most, MegabytesOfPages(getpid()));
    }
  }
  state.counters["MB"] = most;
}

bool RegisterIfBuilt() {
  if (!std::filesystem::exists("build/site/parts")) return false;
  for (auto [name, run] : std::initializer_list<std::pair<const char*, void (*)(benchmark::State&)>>{
           {"BrowserFirstPicture", BrowserFirstPicture},
           {"BrowserFirstPictureOfALaterStart", BrowserFirstPictureOfALaterStart},
           {"BrowserFirstPictureOfTheZone", BrowserFirstPictureOfTheZone},
           {"BrowserLoadsForTheFirstScreen", BrowserLoadsForTheFirstScreen},
           {"BrowserMemoryOfTheLargestScene", BrowserMemoryOfTheLargestScene},
           {"BrowserScrollsZone", BrowserScrollsZone},
           {"BrowserPicturesAtRest", BrowserPicturesAtRest}})
    benchmark::RegisterBenchmark(name, run)->Iterations(1);
  return true;
}
[[maybe_unused]] const bool isRegistered = RegisterIfBuilt();

}  // namespace
