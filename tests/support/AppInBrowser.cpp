#include "support/AppInBrowser.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <thread>

using std::chrono::steady_clock;
static constexpr std::chrono::minutes timeout(2);  // long, because other programs may keep this machine busy

static void Pause(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

// Collects the app's warnings, which are reported if a wait times out.
static constexpr char keepWarnings[] = R"(
  window.warnings = [];
  for (const kind of ['warn', 'error']) {
    const tell = console[kind];
    console[kind] = (...words) => { warnings.push(words.join(' ')); tell(...words); };
  }
  addEventListener('error', event => warnings.push(event.message));
  addEventListener('unhandledrejection', event => warnings.push(String(event.reason)));
)";

static constexpr char findInFrame[] = R"(name => {
  const frame = document.querySelector('dialog iframe');
  const box = frame ? frame.getBoundingClientRect() : {x: 0, y: 0}, app = frame ? frame.contentWindow : window;
  return (app.findOnCanvas ? app.findOnCanvas(name) : []).map(one => ({...one, x: one.x + box.x, y: one.y + box.y}));
})";

void AppInBrowser::Open(const std::string& product, const std::string& words) {
  browser.Send("Emulation.setTouchEmulationEnabled", Json::Object({{"enabled", hasTouch}}));
  browser.Send("Page.enable");
  browser.Send("Page.addScriptToEvaluateOnNewDocument", Json::Object({{"source", keepWarnings}}));
  browser.Open(address + "/" + product + "/" + words);
  browser.WaitUntil("window.findOnCanvas && Module.calledRun");
}

Json AppInBrowser::Find(const std::string& name) {
  return browser.Evaluate("(" + std::string(findInFrame) + ")(" + Json(name).Write() + ")");
}

bool AppInBrowser::CanPress(const std::string& name) {
  return std::ranges::any_of(Find(name).Items(), [](const Json& one) { return one.Get("takesPress", false); });
}

void AppInBrowser::WaitUntil(const std::function<bool()>& condition, const std::string& what) {
  for (const auto end = steady_clock::now() + timeout; steady_clock::now() < end; Pause(50))
    if (condition()) return;
  GiveUp(what);
}

std::string AppInBrowser::TextOf(const std::string& name) {
  Json found;
  WaitUntil([&] { return (found = Find(name)).Size() > 0; }, name + " is not shown");
  return found[size_t(0)].Get("text", "");
}

// Doesn't tap while the object is still moving. It may move a little, because some animations never end.
bool AppInBrowser::TapIfPossible(const std::string& name) {
  auto place = [&] {
    for (const Json& one : Find(name).Items())
      if (one.Get("takesPress", false)) return std::pair(one.Get("x", 0.0), one.Get("y", 0.0));
    return std::pair(-1.0, -1.0);
  };
  const auto before = place();
  if (before.first < 0) return false;
  Pause(100);
  // Waits until the page has drawn two frames, so that it's up to date. On a busy machine, gives up after a second.
  browser.Evaluate(R"(Promise.race([new Promise(done => setTimeout(done, 1000)),
    new Promise(done => requestAnimationFrame(() => requestAnimationFrame(() => done())))]))");
  const auto now = place();
  if (std::hypot(now.first - before.first, now.second - before.second) > 5) return false;
  if (hasTouch) browser.TouchAt(now.first, now.second);
  else browser.ClickAt(now.first, now.second);
  return true;
}

void AppInBrowser::GiveUp(const std::string& why) {
  browser.Picture("in-vain");
  throw std::runtime_error(why + "\n" + browser.Evaluate("(window.warnings || []).join('\\n')").As<std::string>());
}

void AppInBrowser::Tap(const std::string& name) {
  WaitUntil([&] { return TapIfPossible(name); }, name + " can't be pressed");
}

void AppInBrowser::TapUntil(const std::string& goal, const std::vector<std::string>& names,
                            const std::function<bool()>& act) {
  for (auto end = steady_clock::now() + timeout; steady_clock::now() < end; Pause(200)) {
    if (CanPress(goal)) return;
    if (act() || std::ranges::any_of(names, [this](const std::string& name) { return TapIfPossible(name); }))
      end = steady_clock::now() + timeout;
  }
  GiveUp(goal + " does not come up");
}
