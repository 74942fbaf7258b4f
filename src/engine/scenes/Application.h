// The running program: a window, the frame loop, and the end of everything in the right order.
#pragma once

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
  void RunFrame(double seconds);
  void Resize(int width, int height);
  // For tests and tools: from now on frames draw nothing, and only a picture that is taken is drawn.
  void DrawOnlyPictures();

  Window& GetWindow() { return window; }
  DrawTree& GetDrawing() { return drawing; }

 private:
  Window window;
  DrawTree drawing;
  bool closed = false, paused = false;

  void HandleEvents(double patience);
  void OpenLink(const std::string& link);
  void SetPaused(bool isPaused);
  void SendTheLast();
  void WakeUp(int64_t secondsSlept);
  void FollowWindowSize();
};
