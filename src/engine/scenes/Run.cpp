// The loop of a program that has a window of its own.
#include <SDL.h>

#include "engine/scenes/Application.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Siblings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"

void Application::RunToTheEnd(std::unique_ptr<Application> application) { application->Run(); }

void Application::Run() {
  if (window.Unseen()) Log::Warning("There is no display: the app runs, but nobody can see it");
  lastFrame = SDL_GetPerformanceCounter();
  asleep = Clock::Asleep();
  while (!closed) {
    HandleEvents(SecondsUntilDue());
    RunDueFrame();
  }
  Platform::ReportPause(true);  // what is stored when the app is put away
  RunFrame(1 / 60.0);
  SendTheLast();
}

// The child may go on with another device, which needs what was saved just now. Nobody has to watch.
void Application::SendTheLast() {
  constexpr double patience = 2;
  Siblings::Listen({});  // a start from now on waits for the end
  SDL_HideWindow(window.Handle());
  for (const uint64_t since = SDL_GetPerformanceCounter(); Web::Pending() > 0 && SecondsSince(since) < patience;) {
    Web::Wait(0.05);
    Web::Update();
  }
}
