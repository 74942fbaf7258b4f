// The running program: owns the window, runs the frame loop, and shuts everything down in the right order.
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/drawing/SceneRenderer.h"
#include "engine/drawing/Window.h"

union SDL_Event;

class Application {
 public:
  struct Options {
    std::string title;
    int width = 1280, height = 727;  // of the window
    Window::Kind window = Window::Kind::Shown;
  };
  explicit Application(const Options& options);
  ~Application();
  Application(const Application&) = delete;

  void Run();  // until the window is closed
  // Must be the last call in main: in a browser, it returns while the app keeps running.
  static void RunUntilClosed(std::unique_ptr<Application> application);
  void RunFrame(double seconds);
  // Call this when the app goes to the background or comes back. Everything that the app saves at that moment has been
  // stored when this returns.
  void SetInBackground(bool inBackground);
  void Resize(int width, int height);
  // For tests and tools: from now on, frames draw nothing, and the screen is only drawn when a picture of it is taken.
  void DrawOnlyForScreenshots();

  Window& GetWindow() { return window; }
  SceneRenderer& GetSceneRenderer() { return drawing; }

 private:
  Window window;
  SceneRenderer drawing;
  bool closed = false, paused = false;
  uint64_t lastFrameStart;                   // when the last frame began
  std::chrono::microseconds totalSleepTime;  // Clock::TotalDeviceSleepTime() at that time

  static double SecondsSince(uint64_t ticks);
  double SecondsUntilNextFrame() const;
  double MeasureSleep(double countedSeconds);
  void RunDueFrame();
  // Waits for events for up to `timeout` seconds, and handles them. Returns false if there were none.
  bool HandleEvents(double timeout);
  void HandleEvent(const SDL_Event& event);
  void HandleWindowEvent(int kind);
  void OnSecondLaunch(const std::string& link);
  void OnLinkReceived(const std::string& link);
  void SetPaused(bool isPaused);
  void WaitForPendingRequests();
  void OnDeviceWokeUp(int64_t secondsSlept);
  void ApplyWindowSize();
  // Only in a browser: called by its main loop and by a timer.
  static void RunFrameForBrowser();
  static void RunOverdueFrame(void*);
};
