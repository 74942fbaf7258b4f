#include "engine/scenes/Application.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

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
  if (Canvas::Aspect() < 1.33f) Canvas::SetReferenceSize({1453, 1090}, CanvasFit::Whole);
  else if (Canvas::Aspect() < 1.87f) Canvas::SetReferenceSize({1920, 1090}, CanvasFit::ByHeight);
  else Canvas::SetReferenceSize({2000, 962}, CanvasFit::Whole);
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

// Also notices when the device has slept. SDL's counter stops during sleep, except in browsers on Windows, so in a
// browser, a gap of over 30 s counts as sleep, too. An app in the background isn't told, because it looks at the time
// of day when it returns.
void Application::RunDueFrame() {
  const double maxFrameSeconds = Platform::ThisDevice().kind == Platform::Kind::Browser ? 30 : HUGE_VAL;
  const double passed = SecondsSince(lastFrameStart);
  lastFrameStart = SDL_GetPerformanceCounter();
  const std::chrono::microseconds stoodStill = Clock::TotalDeviceSleepTime() - totalSleepTime;
  totalSleepTime += stoodStill;
  const double slept = std::chrono::duration<double>(stoodStill).count() + (passed > maxFrameSeconds ? passed : 0);
  if (slept > 1 && !paused) OnDeviceWokeUp(std::llround(slept));
  RunFrame(paused ? 0 : passed);  // game time stops in the background, as on a phone, so that no game is lost
}

void Application::SetInBackground(bool inBackground) {
  RunDueFrame();  // detects sleep first, as the lock screen may not appear until the device wakes up
  SetPaused(inBackground);
  RunDueFrame();
}

// Ignores calls that change nothing, because a window is also "restored" when it stops being maximised.
void Application::SetPaused(bool isPaused) {
  if (std::exchange(paused, isPaused) != isPaused) Platform::QueuePauseEvent(isPaused);
}

// Called after the lid was closed or the power button pressed. As on a phone, that counts as time in the background.
void Application::OnDeviceWokeUp(int64_t secondsSlept) {
  Platform::secondsSincePause = secondsSlept;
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
  const bool isItsCharacter = previousEventType == SDL_KEYDOWN && nextEventType == SDL_TEXTINPUT;
  if ((previousEventType == SDL_KEYDOWN || previousEventType == SDL_TEXTINPUT) && !isItsCharacter)
    FrameLoop::RunFrameWithoutDrawing();
}

bool Application::HandleEvents(double timeout) {
  if (auto link = Siblings::TakeLinkFromSecondLaunch()) {
    if (SDL_GetWindowFlags(window.Handle()) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window.Handle());
    SDL_RaiseWindow(window.Handle());
    OnLinkReceived(*link);
  }
  SDL_Event event;
  Uint32 previous = SDL_FIRSTEVENT;
  const bool happened = timeout > 0 ? SDL_WaitEventTimeout(&event, int(timeout * 1000 + 0.5)) : SDL_PollEvent(&event);
  for (bool any = happened; any; any = SDL_PollEvent(&event)) {
    RunFrameAfterKey(event.type, std::exchange(previous, event.type));
    int width = 1, height = 1;
    SDL_GetWindowSize(window.Handle(), &width, &height);
    HandleSdlEvent(event, {float(width), float(height)});
    if (event.type == SDL_QUIT) closed = true;
    if (event.type == SDL_APP_WILLENTERBACKGROUND) SetPaused(true);
    if (event.type == SDL_APP_DIDENTERFOREGROUND) SetPaused(false);
    if (event.type == SDL_AUDIODEVICEADDED && !event.adevice.iscapture) Audio::OnDeviceConnected();
    if (event.type == SDL_DROPFILE || event.type == SDL_DROPTEXT) {
      OnLinkReceived(event.drop.file);
      SDL_free(event.drop.file);
    }
    if (event.type != SDL_WINDOWEVENT) continue;
    switch (event.window.event) {
      case SDL_WINDOWEVENT_SIZE_CHANGED: ApplyWindowSize(); break;
      case SDL_WINDOWEVENT_EXPOSED: Stage::RequestRedraw(); break;
      case SDL_WINDOWEVENT_MINIMIZED: SetPaused(true); break;
      case SDL_WINDOWEVENT_MAXIMIZED:
      case SDL_WINDOWEVENT_RESTORED: SetPaused(false); break;
      case SDL_WINDOWEVENT_FOCUS_GAINED: Platform::QueueFocusEvent(true); break;
      case SDL_WINDOWEVENT_FOCUS_LOST: Platform::QueueFocusEvent(false); break;
    }
  }
  return happened;
}
