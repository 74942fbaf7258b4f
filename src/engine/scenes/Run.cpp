// The main loop on desktops, where the app has its own window.
#include <SDL.h>

#include "engine/scenes/Application.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Siblings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"

void Application::RunUntilClosed(std::unique_ptr<Application> application) { application->Run(); }

void Application::Run() {
  if (window.IsHeadless()) Log::Warning("There is no display, so the app is running without a window");
  lastFrameStart = SDL_GetPerformanceCounter();
  totalSleepTime = Clock::TotalDeviceSleepTime();
  while (!closed) {
    HandleEvents(SecondsUntilNextFrame());
    RunDueFrame();
  }
  Platform::QueuePauseEvent(true);  // saves everything, as when the app goes to the background
  RunFrame(1 / 60.0);
  WaitForPendingRequests();
}

// Hides the window and waits for the last uploads, because the child may continue on another device.
void Application::WaitForPendingRequests() {
  constexpr double maxSeconds = 2;
  Siblings::StopListening();  // so that a new launch waits for this one to end
  SDL_HideWindow(window.Handle());
  const uint64_t start = SDL_GetPerformanceCounter();
  while (Web::PendingRequestCount() > 0 && SecondsSince(start) < maxSeconds) {
    Web::Wait(0.05);
    Web::Update();
  }
}
