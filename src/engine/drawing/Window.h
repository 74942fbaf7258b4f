// The app's window and its graphics driver. Without a display, it draws into memory. Tests that take no screenshots
// have no graphics at all.
#pragma once

#include <string>

#include "engine/drawing/pictures/Picture.h"

struct SDL_Renderer;
struct SDL_Window;

class Window {
 public:
  enum class Kind {
    Shown,      // on the display, or in memory if there is none
    Offscreen,  // in memory, for screenshots; refuses drivers that can't draw smooth edges
    NoDrawing
  };

  Window(const std::string& title, int width, int height, Kind kind);
  ~Window();
  Window(const Window&) = delete;

  bool HasGraphics() const { return renderer != nullptr; }
  // Returns true if the window is only drawn into memory, where nobody can see it.
  bool IsHeadless() const { return unseen; }
  // Returns true if OpenGL draws without a GPU. That's slow, but the last frame is kept, so only changes have to be
  // drawn.
  bool PreservesBackBuffer() const { return preservesBackBuffer; }
  // Returns the longest side that a texture may have, in pixels. A Raspberry Pi 3 doesn't show textures larger than
  // 2048.
  int MaxTextureSize() const { return maxTextureSize; }
  int PixelWidth() const;
  int PixelHeight() const;
  void Resize(int width, int height);

  void Present();
  // For benchmarks: waits until everything has been drawn, because the driver draws in the background.
  void WaitForDriver() const;
  // Returns what has been drawn. Call before `Present`.
  Picture TakeScreenshot() const;

  SDL_Renderer* Driver() const { return renderer; }
  SDL_Window* Handle() const { return window; }

 private:
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  int width, height, maxTextureSize = 4096;  // large enough for a 4K screen
  bool unseen = false, preservesBackBuffer = false;

  static bool UsesSoftwareRendering();
  void OpenWithDriver(const std::string& title);
  [[noreturn]] void CloseAndThrow();
};
