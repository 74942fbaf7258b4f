// The app's window and its graphics driver. Without a display it draws into memory; tests that take
// no picture have no graphics at all.
#pragma once

#include <string>

#include "engine/drawing/pictures/Picture.h"

struct SDL_Renderer;
struct SDL_Window;

class Window {
 public:
  enum class Kind {
    Shown,      // on the display; in memory when there is none
    Offscreen,  // in memory, for pictures: smooth edges are a must, so a driver without them is refused
    NoDrawing
  };

  Window(const std::string& title, int width, int height, Kind kind);
  ~Window();
  Window(const Window&) = delete;

  bool Draws() const { return renderer != nullptr; }
  // True when nobody can see the window, because there is no display.
  bool Unseen() const { return unseen; }
  // Without a GPU each pixel is dear, but what was drawn is still there after it was shown.
  bool KeepsItsPicture() const { return keepsItsPicture; }
  // The longest side that a texture may have. A Raspberry Pi 3 shows nothing of one above 2048.
  int LargestTexture() const { return largestTexture; }
  int PixelWidth() const;
  int PixelHeight() const;
  void Resize(int width, int height);

  // Shows what was drawn.
  void Present();
  // For measuring: drawing goes on after it was handed over.
  void WaitForDriver() const;
  // What was drawn, before it is presented.
  Picture TakePicture() const;

  SDL_Renderer* Driver() const { return renderer; }
  SDL_Window* Handle() const { return window; }

 private:
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  int width, height, largestTexture = 4096;  // enough for every screen
  bool unseen = false, keepsItsPicture = false;

  static bool DrawsWithoutGpu();
};
