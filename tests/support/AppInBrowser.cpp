#include "support/AppInBrowser.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <optional>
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

// The app may be in a frame, and gives positions relative to that frame.
static constexpr char findInFrame[] = R"(name => {
  const frame = document.querySelector('dialog iframe');
  const frameBox = frame ? frame.getBoundingClientRect() : {x: 0, y: 0};
  const app = frame ? frame.contentWindow : window;
  const objects = app.findOnCanvas ? app.findOnCanvas(name) : [];
  return objects.map(object => ({...object, x: object.x + frameBox.x, y: object.y + frameBox.y}));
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
  return std::ranges::any_of(Find(name).Items(), [](const Json& object) { return object.Get("takesPress", false); });
}

void AppInBrowser::WaitUntil(const std::function<bool()>& condition, const std::string& what) {
  const auto deadline = steady_clock::now() + timeout;
  while (steady_clock::now() < deadline) {
    if (condition()) return;
    Pause(50);
  }
  GiveUp(what);
}

std::string AppInBrowser::TextOf(const std::string& name) {
  Json objects;
  auto isShown = [&] {
    objects = Find(name);
    return objects.Size() > 0;
  };
  WaitUntil(isShown, name + " is not shown");
  return objects[size_t(0)].Get("text", "");
}

namespace {

struct PagePosition {
  double x, y;
};

// Returns the position of the first object with this name that can be pressed.
std::optional<PagePosition> FindPressable(AppInBrowser& app, const std::string& name) {
  for (const Json& object : app.Find(name).Items()) {
    if (object.Get("takesPress", false)) return PagePosition{object.Get("x", 0.0), object.Get("y", 0.0)};
  }
  return {};
}

// Waits until the page has drawn two frames, so that it's up to date. On a busy machine, gives up after a second.
void WaitForTwoFrames(Browser& browser) {
  browser.Evaluate(R"(Promise.race([new Promise(done => setTimeout(done, 1000)),
    new Promise(done => requestAnimationFrame(() => requestAnimationFrame(() => done())))]))");
}

}  // namespace

// Doesn't tap while the object is still moving.
bool AppInBrowser::TapIfPossible(const std::string& name) {
  const std::optional<PagePosition> before = FindPressable(*this, name);
  if (!before) return false;
  Pause(100);
  WaitForTwoFrames(browser);
  const std::optional<PagePosition> now = FindPressable(*this, name);
  if (!now) return false;

  constexpr double tolerance = 5;  // in pixels, because some animations never end
  const bool isMoving = std::hypot(now->x - before->x, now->y - before->y) > tolerance;
  if (isMoving) return false;
  if (hasTouch) browser.TouchAt(now->x, now->y);
  else browser.ClickAt(now->x, now->y);
  return true;
}

void AppInBrowser::GiveUp(const std::string& why) {
  browser.Picture("in-vain");
  const Json warnings = browser.Evaluate("(window.warnings || []).join('\\n')");
  throw std::runtime_error(why + "\n" + warnings.As<std::string>());
}

void AppInBrowser::Tap(const std::string& name) {
  WaitUntil([&] { return TapIfPossible(name); }, name + " can't be pressed");
}

void AppInBrowser::TapUntil(const std::string& goal, const std::vector<std::string>& names,
                            const std::function<bool()>& act) {
  auto tapFirstPossible = [&] {
    return std::ranges::any_of(names, [this](const std::string& name) { return TapIfPossible(name); });
  };
  auto deadline = steady_clock::now() + timeout;
  while (steady_clock::now() < deadline) {
    if (CanPress(goal)) return;
    bool hasActed = act();
    if (!hasActed) hasActed = tapFirstPossible();
    if (hasActed) deadline = steady_clock::now() + timeout;
    Pause(200);
  }
  GiveUp(goal + " does not come up");
}
