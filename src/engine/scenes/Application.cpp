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
// Wide screens have a lower canvas. No screen is drawn for less than 4:3, so a narrower window gets a higher one.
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

// Game time takes no longer steps, so a longer sleep would make every wait longer than it was told.
double Application::SecondsUntilDue() const {
  return std::min(FrameLoop::SecondsUntilNext(), Clock::longestFrame) - SecondsSince(lastFrame);
}

// Of a device that has slept, the clock stood still meanwhile. That of a browser on Windows goes on; but nobody can
// have seen a page that drew nothing for so long. While it is put away, everybody goes by the time of day.
void Application::RunDueFrame() {
  const double longestFrame = Platform::ThisDevice().kind == Platform::Kind::Browser ? 30 : HUGE_VAL;
  const double passed = SecondsSince(lastFrame);
  lastFrame = SDL_GetPerformanceCounter();
  const std::chrono::microseconds stoodStill = Clock::Asleep() - asleep;
  asleep += stoodStill;
  const double slept = std::chrono::duration<double>(stoodStill).count() + (passed > longestFrame ? passed : 0);
  if (slept > 1 && !paused) WakeUp(std::llround(slept));
  RunFrame(paused ? 0 : passed);  // as on a phone, no game is lost while the app is put away
}

void Application::PutAway(bool isAway) {
  RunDueFrame();  // a lock screen may come only after the night, and this notices that
  SetPaused(isAway);
  RunDueFrame();
}

// A window is also "restored" when it stops being maximised: that is no return from anywhere.
void Application::SetPaused(bool isPaused) {
  if (std::exchange(paused, isPaused) != isPaused) Platform::ReportPause(isPaused);
}

// Somebody has closed the lid or pressed the power button. As on a phone, the app was put away by that.
void Application::WakeUp(int64_t secondsSlept) {
  Platform::secondsSincePause = secondsSlept;
  SetPaused(true);
  RunFrame(0);
  Platform::secondsSincePause = 0;
  SetPaused(false);
}

// As on a phone, where a link always brings the app back from somewhere else.
void Application::OpenLink(const std::string& link) {
  if (!link.contains("://")) return;  // a file that was dropped on the window
  const bool wasPaused = paused;
  SetPaused(true);
  Platform::ReportLink(link);
  SetPaused(wasPaused);
}

// A long frame brings several keys at once. Each is heard before the next event comes, or the digits around a Tab would
// all go into one box. Only a key and its character come together.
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
