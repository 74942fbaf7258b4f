#include "engine/drawing/Window.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/pictures/Pixels.h"
#include "engine/values/Memory.h"

namespace {

// Returns true if the window doesn't fit. On a small laptop, the desktop's panel would hide the buttons at the bottom.
bool IsTooLargeForScreen(int width, int height) {
  constexpr int titleBarHeight = 40;
  SDL_Rect usable;
  const bool isKnown = SDL_GetDisplayUsableBounds(0, &usable) == 0;
  return isKnown && (usable.w < width || usable.h < height + titleBarHeight);
}

std::runtime_error WindowError(const std::string& what) { return std::runtime_error(what + ": " + SDL_GetError()); }

void ConnectToDisplay() {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw WindowError("Can't connect to a display");
  // We don't use depth, and without a GPU, a depth buffer keeps the driver from using its fast paths for filling areas.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
}

// Connects through EGL, because remote desktops often lack GLX, which SDL normally uses for OpenGL. SDL only chooses
// between the two when it connects. Doesn't ask for 24-bit colours again, as such a desktop may only have 16 bits.
void ConnectAgainByEgl() {
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  ConnectToDisplay();
}

void SetWindowHints() {
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  // Don't load any shaders: only videos need them, and compiling them takes 9 MB and a tenth of the startup time.
  SDL_SetHint(SDL_HINT_RENDER_OPENGL_SHADERS, "0");
  // Without this, the first tap after switching from another window would do nothing.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // Lets input methods, for example for Chinese, show unfinished text in their own window next to the field.
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");
}

// Returns null if the system can't open a window.
SDL_Window* OpenWindow(const std::string& title, int width, int height, Uint32 flags) {
  auto open = [&](Uint32 allFlags) {
    return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, allFlags);
  };
  const bool isX11 = std::string(SDL_GetCurrentVideoDriver()) == "x11";
  // Without the OpenGL flag, SDL_CreateRenderer would destroy this window and load everything a second time.
  SDL_Window* window = open(flags | SDL_WINDOW_OPENGL);
  if (!window && isX11) {
    ConnectAgainByEgl();
    window = open(flags | SDL_WINDOW_OPENGL);
  }
  if (!window) window = open(flags);  // SDL may have a driver that doesn't need OpenGL
  return window;
}

}  // namespace

Window::Window(const std::string& title, int width, int height, Kind kind) : width(width), height(height) {
  if (kind == Kind::NoDrawing) return;
  SetWindowHints();
  if (kind == Kind::Offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  ConnectToDisplay();
  unseen = std::string(SDL_GetCurrentVideoDriver()) == "offscreen";
  OpenWithDriver(title);
  preservesBackBuffer = UsesSoftwareRendering();
  // Don't do this earlier, so that the driver gets its large buffers straight from the system, which has already
  // filled them with zeros.
  Memory::RetainFreedMemory();
}

// Opens the window and a graphics driver for it. Throws if there is no usable driver.
void Window::OpenWithDriver(const std::string& title) {
  if (unseen) SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
  // Ask for 24-bit colours.
  for (SDL_GLattr size : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(size, 8);

  const bool fillsScreen = !unseen && IsTooLargeForScreen(width, height);
  const Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (fillsScreen ? SDL_WINDOW_MAXIMIZED : 0);
  window = OpenWindow(title, width, height, flags);
  if (window) renderer = SDL_CreateRenderer(window, -1, unseen ? 0 : SDL_RENDERER_PRESENTVSYNC);
  SDL_RendererInfo info = {};
  if (renderer) SDL_GetRendererInfo(renderer, &info);

  // SDL's own software renderer can't draw the smooth edges that screenshots need.
  const bool isUsable = renderer && (!unseen || std::string(info.name) != "software");
  if (!isUsable) CloseAndThrow();

  if (info.max_texture_width > 0) maxTextureSize = std::min(maxTextureSize, info.max_texture_width);
}

void Window::CloseAndThrow() {
  // Read SDL's message before closing everything, which might replace it.
  const auto error = WindowError("No usable graphics driver (are libegl1 and libgl1-mesa-dri installed?)");
  if (renderer) SDL_DestroyRenderer(renderer);
  if (window) SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  throw error;
}

Window::~Window() {
  if (!renderer) return;
  SDL_DestroyRenderer(renderer);
  SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

int Window::PixelWidth() const {
  int result = width;
  if (renderer) SDL_GetRendererOutputSize(renderer, &result, nullptr);
  return result;
}

int Window::PixelHeight() const {
  int result = height;
  if (renderer) SDL_GetRendererOutputSize(renderer, nullptr, &result);
  return result;
}

void Window::Resize(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
  if (window) SDL_SetWindowSize(window, width, height);
}

void Window::Present() {
  if (renderer) SDL_RenderPresent(renderer);
}

void Window::WaitForDriver() const {
  if (!renderer) return;
  // The driver can only return a pixel once it has drawn everything.
  const SDL_Rect onePixel = {0, 0, 1, 1};
  Color32 pixel;
  SDL_RenderReadPixels(renderer, &onePixel, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof(Color32));
}

Picture Window::TakeScreenshot() const {
  if (!renderer) return {};
  const int pixelWidth = PixelWidth();
  const int pixelHeight = PixelHeight();
  std::vector<Color32> rows(size_t(pixelWidth) * pixelHeight);
  SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, rows.data(), pixelWidth * int(sizeof(Color32)));
  for (Color32& color : rows) color.a = 255;
  return {"screen", std::make_shared<Pixels>(pixelWidth, pixelHeight, std::move(rows))};
}
