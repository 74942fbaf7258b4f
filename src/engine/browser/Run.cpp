// In a browser, the main loop belongs to the browser, which asks for a frame whenever it can show one.
#include <SDL.h>
#include <emscripten.h>
#include <emscripten/html5.h>

#include <span>

#include "engine/audio/Audio.h"
#include "engine/browser/Page.h"
#include "engine/input/CancelledTouches.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/DownloadState.h"
#include "engine/scenes/FrameLoop.h"

static std::unique_ptr<Application> runningApp;  // lives as long as the page

// Opens the sound device only once the app is visible, because browsers take a while to open it. That's still early
// enough, because they don't allow any sound before the first touch.
static void OpenAudioOnceVisible() {
  static bool isSeen = false;
  if (isSeen || IsCoveredByPage()) return;
  isSeen = true;
  Audio::OnDeviceConnected();
}

// The page uncovers the app once there is something to press, or after 5 seconds. By then, there has to be a picture.
static double firstPictureDeadline;
static bool WillStayCovered() {
  const bool isDeadlineOver = emscripten_get_now() >= firstPictureDeadline;
  if (isDeadlineOver || !IsCoveredByPage()) return false;
  return !AppIsInteractive();
}

// Doesn't draw while nobody would see it, because without a fast GPU, each frame takes a while.
static void DrawUnlessCovered() {
  if (WillStayCovered()) Stage::RequestRedraw();
  else runningApp->GetSceneRenderer().Draw();
}

// Marks touches that the system has cancelled, because they were a palm or a system gesture. Listens on the window,
// because SDL listens on the canvas, which gets the event later.
static EM_BOOL OnTouchesCancelled(int, const EmscriptenTouchEvent* event, void*) {
  for (const EmscriptenTouchPoint& touch : std::span(event->touches, event->numTouches))
    if (touch.isChanged) Input::ReportTouchCancelled(touch.identifier);
  return false;
}

// Corrects horizontal scrolling in Debian 12's SDL, which counts pixels instead of notches. Otherwise, a touchpad's
// smallest movement would scroll by several notches.
static int ConvertWheelPixelsToNotches(void*, SDL_Event* event) {
  if (event->type == SDL_MOUSEWHEEL && !SDL_VERSION_ATLEAST(2, 32, 0)) event->wheel.preciseX /= 100;
  return 1;
}

// Called whenever the browser draws.
void Application::RunFrameForBrowser() {
  // The browser may draw a little early. Without this tolerance, that frame would be left out.
  constexpr double nearlyDue = 0.004;  // seconds
  const bool hadEvents = runningApp->HandleEvents(/*timeout=*/0);
  if (hadEvents || runningApp->SecondsUntilNextFrame() < nearlyDue) runningApp->RunDueFrame();
  OpenAudioOnceVisible();
  FlushStorage();
}

// Keeps the app running if it's in a frame on another page, and has been scrolled out of view. The browser then stops
// calling the main loop, so the app would think that the device had been asleep, and sign the child out.
void Application::RunOverdueFrame(void*) {
  EmscriptenVisibilityChangeEvent page;
  emscripten_get_visibility_status(&page);
  const bool isOverdue = runningApp->SecondsUntilNextFrame() < -1;  // by over a second
  if (isOverdue && !page.hidden) runningApp->RunDueFrame();
}

void Application::RunUntilClosed(std::unique_ptr<Application> application) {
  constexpr double maxMillisecondsToFirstPicture = 4000;
  runningApp = std::move(application);
  firstPictureDeadline = emscripten_get_now() + maxMillisecondsToFirstPicture;
  FrameLoop::SetDrawCallback(DrawUnlessCovered);
  SDL_AddEventWatch(ConvertWheelPixelsToNotches, nullptr);
  emscripten_set_touchcancel_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, nullptr, true, OnTouchesCancelled);

  constexpr int asOftenAsBrowserDraws = 0;
  emscripten_set_main_loop(RunFrameForBrowser, asOftenAsBrowserDraws, /*neverReturns=*/false);
  constexpr double millisecondsBetweenChecks = 10000;
  emscripten_set_interval(RunOverdueFrame, millisecondsBetweenChecks, nullptr);
}

// A hidden page doesn't run any more, and a phone may end it without warning. So everything is saved within this call.
EMSCRIPTEN_KEEPALIVE void SetAppInBackground(bool inBackground) {
  if (!runningApp) return;
  runningApp->SetInBackground(inBackground);
  FlushStorage();
}
