// The app as a web page, in Chromium without a GPU. It measures what ./run --browser has built last, if anything.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "services/program/WebServer.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/browser/Browser.h"

namespace {

// Counts the frames in which the page draws on its canvas. The first picture is the one that a child sees: until a tap
// would count, the page covers the app with its own.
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

struct BenchedPage {
  TemporaryFolder folder;
  Services::Service service{{.folder = folder.path}};
  Services::WebServer server{service, 0};
  Browser browser;

  BenchedPage() {
    browser.Send("Page.enable");
    browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", countPictures}}));
  }
  double Number(const std::string& script) { return browser.Evaluate(script).As(0.0); }
  double OpenToFirstPicture(const std::string& page = "maths/") {
    browser.Open(server.Address() + "/" + page);
    browser.WaitUntil("pictures.first");
    return Number("pictures.first");
  }
  void OpenScene(const std::string& product, const std::string& scene, int seconds) {
    OpenToFirstPicture(product + "/?--dev&--scene&" + scene);
    std::this_thread::sleep_for(std::chrono::seconds(seconds));
  }
};

void BrowserFirstPicture(benchmark::State& state) {
  for (auto _ : state) state.counters["ms"] = BenchedPage().OpenToFirstPicture();
}

void BrowserFirstPictureOfALaterStart(benchmark::State& state) {
  BenchedPage page;
  page.OpenToFirstPicture();
  std::this_thread::sleep_for(std::chrono::seconds(8));  // until all has arrived
  for (auto _ : state) state.counters["ms"] = page.OpenToFirstPicture();
}

void BrowserLoadsForTheFirstScreen(benchmark::State& state) {
  BenchedPage page;
  for (auto _ : state) page.OpenToFirstPicture();
  state.counters["MB"] = page.Number(R"(performance.getEntriesByType('resource')
    .filter(file => file.startTime < pictures.covered).reduce((all, file) => all + file.encodedBodySize, 0) / 1e6)");
}

// From one picture to the next, while a finger moves the zone to and fro.
void BrowserScrollsZone(benchmark::State& state) {
  BenchedPage page;
  page.OpenScene("maths", "MainMenu", 8);
  for (auto _ : state)
    state.counters["ms"] = page.Number(R"(new Promise(done => {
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
  }))");
}

// Not on the first screen, whose characters blink.
void BrowserPicturesAtRest(benchmark::State& state) {
  BenchedPage page;
  page.OpenScene("maths", "NetworkDiagnostics", 15);
  const double before = page.Number("pictures.count");
  for (auto _ : state) std::this_thread::sleep_for(std::chrono::seconds(5));
  state.counters["pictures"] = page.Number("pictures.count") - before;
}

// What the processes of pages have that were started below this one.
double MegabytesOfPages(int process) {
  const std::filesystem::path folder = fmt::format("/proc/{}", process);
  std::ifstream command(folder / "cmdline"), status(folder / "status"),
      children(folder / "task" / folder.filename() / "children");
  std::stringstream words;
  words << command.rdbuf();
  double megabytes = 0;
  for (std::string line; words.str().contains("--type=renderer") && std::getline(status, line);)
    if (line.starts_with("RssAnon:")) megabytes = std::stod(line.substr(8)) / 1024;
  for (int child; children >> child;) megabytes += MegabytesOfPages(child);
  return megabytes;
}

// Of those that hold the most: many pictures, or a world of their own.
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
      BenchedPage page;  // or the browser would still hold what the last one has left
      page.OpenScene(product, scene, 5);
      most = std::max(most, MegabytesOfPages(getpid()));
    }
  }
  state.counters["MB"] = most;
}

const bool isBuilt = std::filesystem::exists("build/site/parts") && [] {
  for (auto [name, run] : std::initializer_list<std::pair<const char*, void (*)(benchmark::State&)>>{
           {"BrowserFirstPicture", BrowserFirstPicture},
           {"BrowserFirstPictureOfALaterStart", BrowserFirstPictureOfALaterStart},
           {"BrowserLoadsForTheFirstScreen", BrowserLoadsForTheFirstScreen},
           {"BrowserMemoryOfTheLargestScene", BrowserMemoryOfTheLargestScene},
           {"BrowserScrollsZone", BrowserScrollsZone},
           {"BrowserPicturesAtRest", BrowserPicturesAtRest}})
    benchmark::RegisterBenchmark(name, run)->Iterations(1);
  return true;
}();

}  // namespace
