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
  if (Canvas::Aspect() < 1.33f) Canvas::SetReference({1453, 1090}, CanvasFit::Whole);
  else if (Canvas::Aspect() < 1.87f) Canvas::SetReference({1920, 1090}, CanvasFit::ByHeight);
  else Canvas::SetReference({2000, 962}, CanvasFit::Whole);
}
}  // namespace

Application::Application(const Options& options)
    : window(options.title, options.width, options.height, options.window),
      drawing(window),
      lastFrame(SDL_GetPerformanceCounter()),
      asleep(Clock::Asleep()) {
  FollowWindowSize();
  FrameLoop::SetDrawing([this] { drawing.Draw(); });
  SetScreenSource([this] { return drawing.TakePicture(); });
}

Application::~Application() {
  Stage::Clear();
  Tasks::EndAll();
  Scenes::Reset();
  Platform::Reset();
  Input::Reset();
  FrameLoop::SetDrawing(nullptr);
  SetScreenSource(nullptr);
  StoredSettings::WriteIfChanged();
  Layouts::ForgetAll();
}

double Application::SecondsSince(uint64_t count) {
  return double(SDL_GetPerformanceCounter() - count) / double(SDL_GetPerformanceFrequency());
}

void Application::FollowWindowSize() {
  Canvas::SetWindow({float(window.PixelWidth()), float(window.PixelHeight())});
  ChooseCanvas();
  drawing.GetRenderer().ForgetLastPicture();
  Stage::MarkChanged();
}

void Application::Resize(int width, int height) {
  window.Resize(width, height);
  FollowWindowSize();
}

void Application::DrawOnlyPictures() {
  FrameLoop::SetDrawing([] {});
}

void Application::RunFrame(double seconds) { FrameLoop::Run(seconds); }

// Returns at most Clock::longestFrame, because game time can't advance by more in one frame. If we slept for longer,
// waits would take too long.
double Application::SecondsUntilDue() const {
  return std::min(FrameLoop::SecondsUntilNext(), Clock::longestFrame) - SecondsSince(lastFrame);
}

// Also notices when the device has slept. SDL's counter stops during sleep, except in browsers on Windows, so in a
// browser, a gap of over 30 s counts as sleep, too. An app in the background isn't told, because it looks at the time
// of day when it returns.
void Application::RunDueFrame() {
  const double longestFrame = Platform::ThisDevice().kind == Platform::Kind::Browser ? 30 : HUGE_VAL;
  const double passed = SecondsSince(lastFrame);
  lastFrame = SDL_GetPerformanceCounter();
  const std::chrono::microseconds stoodStill = Clock::Asleep() - asleep;
  asleep += stoodStill;
  const double slept = std::chrono::duration<double>(stoodStill).count() + (passed > longestFrame ? passed : 0);
  if (slept > 1 && !paused) WakeUp(std::llround(slept));
  RunFrame(paused ? 0 : passed);  // game time stops in the background, as on a phone, so that no game is lost
}

void Application::PutAway(bool isAway) {
  RunDueFrame();  // detects sleep first, as the lock screen may not appear until the device wakes up
  SetPaused(isAway);
  RunDueFrame();
}

// Ignores calls that change nothing, because a window is also "restored" when it stops being maximised.
void Application::SetPaused(bool isPaused) {
  if (std::exchange(paused, isPaused) != isPaused) Platform::ReportPause(isPaused);
}

// Called after the lid was closed or the power button pressed. As on a phone, that counts as time in the background.
void Application::WakeUp(int64_t secondsSlept) {
  Platform::secondsSincePause = secondsSlept;
  SetPaused(true);
  RunFrame(0);
  Platform::secondsSincePause = 0;
  SetPaused(false);
}

// Pretends that the app was in the background, because on a phone a link always brings it back from there.
void Application::OpenLink(const std::string& link) {
  if (!link.contains("://")) return;  // a file that was dropped on the window
  const bool wasPaused = paused;
  SetPaused(true);
  Platform::ReportLink(link);
  SetPaused(wasPaused);
}

// Gives each key a frame of its own, because after a long frame, several keys arrive at once. Otherwise, the digits
// before and after a Tab would all go into the same box. Only a key and its own character share a frame.
static void HearKeyBefore(Uint32 next, Uint32 previous) {
  const bool isItsCharacter = previous == SDL_KEYDOWN && next == SDL_TEXTINPUT;
  if ((previous == SDL_KEYDOWN || previous == SDL_TEXTINPUT) && !isItsCharacter) FrameLoop::RunUnseen();
}

bool Application::HandleEvents(double patience) {
  if (auto link = Siblings::TakeHandedLink()) {
    if (SDL_GetWindowFlags(window.Handle()) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window.Handle());
    SDL_RaiseWindow(window.Handle());
    OpenLink(*link);
  }
  SDL_Event event;
  Uint32 previous = SDL_FIRSTEVENT;
  const bool happened = patience > 0 ? SDL_WaitEventTimeout(&event, int(patience * 1000 + 0.5)) : SDL_PollEvent(&event);
  for (bool any = happened; any; any = SDL_PollEvent(&event)) {
    HearKeyBefore(event.type, std::exchange(previous, event.type));
    int width = 1, height = 1;
    SDL_GetWindowSize(window.Handle(), &width, &height);
    HandleSdlEvent(event, {float(width), float(height)});
    if (event.type == SDL_QUIT) closed = true;
    if (event.type == SDL_APP_WILLENTERBACKGROUND) SetPaused(true);
    if (event.type == SDL_APP_DIDENTERFOREGROUND) SetPaused(false);
    if (event.type == SDL_AUDIODEVICEADDED && !event.adevice.iscapture) Audio::DeviceAppeared();
    if (event.type == SDL_DROPFILE || event.type == SDL_DROPTEXT) {
      OpenLink(event.drop.file);
      SDL_free(event.drop.file);
    }
    if (event.type != SDL_WINDOWEVENT) continue;
    switch (event.window.event) {
      case SDL_WINDOWEVENT_SIZE_CHANGED: FollowWindowSize(); break;
      case SDL_WINDOWEVENT_EXPOSED: Stage::MarkChanged(); break;
      case SDL_WINDOWEVENT_MINIMIZED: SetPaused(true); break;
      case SDL_WINDOWEVENT_MAXIMIZED:
      case SDL_WINDOWEVENT_RESTORED: SetPaused(false); break;
      case SDL_WINDOWEVENT_FOCUS_GAINED: Platform::ReportFocus(true); break;
      case SDL_WINDOWEVENT_FOCUS_LOST: Platform::ReportFocus(false); break;
    }
  }
  return happened;
}
