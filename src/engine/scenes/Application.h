// The running program: a window, the frame loop, and the end of everything in the right order.
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/drawing/DrawTree.h"
#include "engine/drawing/Window.h"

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
  // A program's last line. In a browser the app goes on after it.
  static void RunToTheEnd(std::unique_ptr<Application> application);
  void RunFrame(double seconds);
  void PutAway(bool isAway);  // or brought back. What is stored then is stored within this call
  void Resize(int width, int height);
  // For tests and tools: from now on frames draw nothing, and only a picture that is taken is drawn.
  void DrawOnlyPictures();

  Window& GetWindow() { return window; }
  DrawTree& GetDrawing() { return drawing; }

 private:
  Window window;
  DrawTree drawing;
  bool closed = false, paused = false;
  uint64_t lastFrame;  // when it began, and how long the device had slept by then
  std::chrono::microseconds asleep;

  static double SecondsSince(uint64_t count);
  double SecondsUntilDue() const;
  void RunDueFrame();
  // Sleeps until something happens, but no longer than this. Whether anything has.
  bool HandleEvents(double patience);
  void OpenLink(const std::string& link);
  void SetPaused(bool isPaused);
  void SendTheLast();
  void WakeUp(int64_t secondsSlept);
  void FollowWindowSize();
};
