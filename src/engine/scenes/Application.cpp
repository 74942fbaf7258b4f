#include "engine/scenes/Application.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/audio/Audio.h"
#include "engine/input/Pointer.h"
#include "engine/input/SdlInput.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/FrameLoop.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/scenes/Screenshot.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Canvas.h"
#include "engine/values/Clock.h"

namespace {
// Screens are designed for 4:3 or wider, so narrower windows get a taller canvas, and very wide windows a shorter one.
void ChooseCanvas() {
  constexpr float fourToThree = 1.33f;
  constexpr float veryWide = 1.87f;            // where the usual and the very wide canvas show nearly the same
  constexpr Vec2 narrowestCanvas(1453, 1090);  // also 4:3
  constexpr Vec2 usualCanvas(1920, 1090);
  constexpr Vec2 veryWideCanvas(2000, 962);

  const float aspect = Canvas::Aspect();
  if (aspect < fourToThree) Canvas::SetReferenceSize(narrowestCanvas, CanvasFit::Whole);
  else if (aspect < veryWide) Canvas::SetReferenceSize(usualCanvas, CanvasFit::ByHeight);
  else Canvas::SetReferenceSize(veryWideCanvas, CanvasFit::Whole);
}
}  // namespace

Application::Application(const Options& options)
    : window(options.title, options.width, options.height, options.window),
      drawing(window),
      lastFrameStart(SDL_GetPerformanceCounter()),
      totalSleepTime(Clock::TotalDeviceSleepTime()) {
  ApplyWindowSize();
  FrameLoop::SetDrawCallback([this] { drawing.Draw(); });
  SetScreenshotSource([this] { return drawing.TakeScreenshot(); });
}

// Destroys all objects first, because they may still use everything else, and change settings.
Application::~Application() {
  Stage::Clear();
  Tasks::CancelOwnerless();
  Scenes::Reset();
  Platform::Reset();
  Input::Reset();
  FrameLoop::SetDrawCallback(nullptr);
  SetScreenshotSource(nullptr);
  StoredSettings::WriteIfChanged();
  Layouts::ClearCache();
}

double Application::SecondsSince(uint64_t ticks) {
  return double(SDL_GetPerformanceCounter() - ticks) / double(SDL_GetPerformanceFrequency());
}

void Application::ApplyWindowSize() {
  Canvas::SetWindowSize({float(window.PixelWidth()), float(window.PixelHeight())});
  ChooseCanvas();
  drawing.GetRenderer().ForceFullRedraw();
  Stage::RequestRedraw();
}

void Application::Resize(int width, int height) {
  window.Resize(width, height);
  ApplyWindowSize();
}

void Application::DrawOnlyForScreenshots() {
  FrameLoop::SetDrawCallback([] {});
}

void Application::RunFrame(double seconds) { FrameLoop::Run(seconds); }

// Returns at most Clock::maxDeltaTime, because game time can't advance by more in one frame. If we slept for longer,
// waits would take too long.
double Application::SecondsUntilNextFrame() const {
  return std::min(FrameLoop::SecondsUntilNextWork(), Clock::maxDeltaTime) - SecondsSince(lastFrameStart);
}

// Returns how long the device has slept since the last frame. `countedSeconds` is the time since then by SDL's counter,
// which stops during sleep.
double Application::MeasureSleep(double countedSeconds) {
  const std::chrono::microseconds sleepTime = Clock::TotalDeviceSleepTime() - totalSleepTime;
  totalSleepTime += sleepTime;
  const double sleptSeconds = std::chrono::duration<double>(sleepTime).count();

  // In browsers on Windows, the counter includes sleep, and `sleptSeconds` doesn't. So in a browser, a long time
  // between two frames counts as sleep, too.
  constexpr double longTime = 30;
  const bool isBrowser = Platform::ThisDevice().kind == Platform::Kind::Browser;
  const bool hasCountedSleep = isBrowser && countedSeconds > longTime;
  return hasCountedSleep ? sleptSeconds + countedSeconds : sleptSeconds;
}

// Also notices when the device has slept. An app in the background isn't told, because it looks at the time of day when
// it returns.
void Application::RunDueFrame() {
  const double passedSeconds = SecondsSince(lastFrameStart);
  lastFrameStart = SDL_GetPerformanceCounter();
  const double sleptSeconds = MeasureSleep(passedSeconds);
  if (sleptSeconds > 1 && !paused) OnDeviceWokeUp(std::llround(sleptSeconds));

  RunFrame(paused ? 0 : passedSeconds);  // game time stops in the background, as on a phone, so that no game is lost
}

void Application::SetInBackground(bool inBackground) {
  RunDueFrame();  // detects sleep first, as the lock screen may not appear until the device wakes up
  SetPaused(inBackground);
  RunDueFrame();  // delivers the pause event, so that everything has been saved when this returns
}

// Ignores calls that change nothing, because a window is also "restored" when it stops being maximised.
void Application::SetPaused(bool isPaused) {
  if (paused == isPaused) return;
  paused = isPaused;
  Platform::QueuePauseEvent(isPaused);
}

// Called after the lid was closed or the power button pressed. As on a phone, that counts as time in the background.
void Application::OnDeviceWokeUp(int64_t secondsSlept) {
  Platform::secondsSincePause = secondsSlept;  // for the pause handlers, which the next frame calls
  SetPaused(true);
  RunFrame(0);
  Platform::secondsSincePause = 0;
  SetPaused(false);
}

// Pretends that the app was in the background, because on a phone a link always brings it back from there.
void Application::OnLinkReceived(const std::string& link) {
  if (!link.contains("://")) return;  // a file that was dropped on the window
  const bool wasPaused = paused;
  SetPaused(true);
  Platform::QueueLinkEvent(link);
  SetPaused(wasPaused);
}

// Gives each key a frame of its own, because after a long frame, several keys arrive at once. Otherwise, the digits
// before and after a Tab would all go into the same box. Only a key and its own character share a frame.
static void RunFrameAfterKey(Uint32 nextEventType, Uint32 previousEventType) {
  const bool isAfterKey = previousEventType == SDL_KEYDOWN || previousEventType == SDL_TEXTINPUT;
  const bool isItsCharacter = previousEventType == SDL_KEYDOWN && nextEventType == SDL_TEXTINPUT;
  if (isAfterKey && !isItsCharacter) FrameLoop::RunFrameWithoutDrawing();
}

// Called when the app is opened a second time. Brings this window to the front instead.
void Application::OnSecondLaunch(const std::string& link) {
  const bool isMinimised = SDL_GetWindowFlags(window.Handle()) & SDL_WINDOW_MINIMIZED;
  if (isMinimised) SDL_RestoreWindow(window.Handle());
  SDL_RaiseWindow(window.Handle());
  OnLinkReceived(link);
}

bool Application::HandleEvents(double timeout) {
  const std::optional<std::string> secondLaunchLink = Siblings::TakeLinkFromSecondLaunch();
  if (secondLaunchLink) OnSecondLaunch(*secondLaunchLink);

  SDL_Event event;
  const bool happened = timeout > 0 ? SDL_WaitEventTimeout(&event, int(timeout * 1000 + 0.5)) : SDL_PollEvent(&event);
  Uint32 previousEventType = SDL_FIRSTEVENT;
  for (bool hasEvent = happened; hasEvent; hasEvent = SDL_PollEvent(&event)) {
    RunFrameAfterKey(event.type, previousEventType);
    previousEventType = event.type;
    HandleEvent(event);
  }
  return happened;
}

void Application::HandleEvent(const SDL_Event& event) {
  int width = 1, height = 1;
  SDL_GetWindowSize(window.Handle(), &width, &height);
  HandleSdlEvent(event, {float(width), float(height)});

  switch (event.type) {
    case SDL_QUIT: closed = true; break;
    case SDL_APP_WILLENTERBACKGROUND: SetPaused(true); break;
    case SDL_APP_DIDENTERFOREGROUND: SetPaused(false); break;
    case SDL_AUDIODEVICEADDED:
      if (!event.adevice.iscapture) Audio::OnDeviceConnected();
      break;
    case SDL_DROPFILE:
    case SDL_DROPTEXT:
      OnLinkReceived(event.drop.file);
      SDL_free(event.drop.file);
      break;
    case SDL_WINDOWEVENT: HandleWindowEvent(event.window.event); break;
    default: break;
  }
}

void Application::HandleWindowEvent(int kind) {
  switch (kind) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: ApplyWindowSize(); break;
    case SDL_WINDOWEVENT_EXPOSED: Stage::RequestRedraw(); break;
    case SDL_WINDOWEVENT_MINIMIZED: SetPaused(true); break;
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED: SetPaused(false); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: Platform::QueueFocusEvent(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: Platform::QueueFocusEvent(false); break;
    default: break;
  }
}
