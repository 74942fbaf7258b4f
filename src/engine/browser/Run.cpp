// In a browser the loop is the browser's: it asks for a picture whenever it can show one.
#include <SDL.h>
#include <emscripten.h>
#include <emscripten/html5.h>

#include <span>

#include "engine/audio/Audio.h"
#include "engine/browser/Page.h"
#include "engine/input/TakenBack.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Arrival.h"
#include "engine/scenes/FrameLoop.h"

static std::unique_ptr<Application> runningApp;  // as long as the page is there

// Browsers take a while to open the device. Nothing is heard before the first touch, so a child doesn't wait for it.
static void OpenSoundOnceSeen() {
  static bool isSeen = false;
  if (isSeen || IsCoveredByPage()) return;
  isSeen = true;
  Audio::DeviceAppeared();
}

// Each picture takes a device without a fast GPU a while, and nobody sees what is below the page's cover. That goes
// when the app listens, or after 5 seconds: then a picture has to be there.
static double latestFirstPicture;
static void DrawOnceSeen() {
  if (emscripten_get_now() < latestFirstPicture && IsCoveredByPage() && !AppListens()) return Stage::MarkChanged();
  runningApp->GetDrawing().Draw();
}

// A palm, or a gesture of the system. The window hears of it before the canvas, and so before SDL.
static EM_BOOL TakeTouchesBack(int, const EmscriptenTouchEvent* event, void*) {
  for (const EmscriptenTouchPoint& touch : std::span(event->touches, event->numTouches))
    if (touch.isChanged) Input::TouchIsTakenBack(touch.identifier);
  return false;
}

// Sideways, Debian 12's SDL counts pixels: a touchpad's smallest movement would turn a wheel by several notches.
static int CountNotches(void*, SDL_Event* event) {
  if (event->type == SDL_MOUSEWHEEL && !SDL_VERSION_ATLEAST(2, 32, 0)) event->wheel.preciseX /= 100;
  return 1;
}

void Application::RunToTheEnd(std::unique_ptr<Application> application) {
  runningApp = std::move(application);
  latestFirstPicture = emscripten_get_now() + 4000;
  FrameLoop::SetDrawing(DrawOnceSeen);
  SDL_AddEventWatch(CountNotches, nullptr);
  emscripten_set_touchcancel_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, nullptr, true, TakeTouchesBack);
  emscripten_set_main_loop(
      [] {
        constexpr double nearlyDue = 0.004;
        if (runningApp->HandleEvents(0) || runningApp->SecondsUntilDue() < nearlyDue) runningApp->RunDueFrame();
        OpenSoundOnceSeen();
        KeepChanges();
      },
      0, false);
  // Of a frame that another page has scrolled out of sight, the browser wants no picture, but its timers go on. Without
  // them, the app would seem to have slept, and would sign the child out.
  emscripten_set_interval(
      [](void*) {
        EmscriptenVisibilityChangeEvent page;
        emscripten_get_visibility_status(&page);
        if (!page.hidden && runningApp->SecondsUntilDue() < -1) runningApp->RunDueFrame();
      },
      10000, nullptr);
}

// A hidden page gets no further turn, and a phone may end it without a word: it is put away within this call.
EMSCRIPTEN_KEEPALIVE void PutAway(bool isAway) {
  if (!runningApp) return;
  runningApp->PutAway(isAway);
  KeepChanges();
}
