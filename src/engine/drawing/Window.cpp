#include "engine/drawing/Window.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/pictures/Pixels.h"
#include "engine/values/Memory.h"

namespace {

// Returns true if the window doesn't fit. On a small laptop, the desktop's panel would hide the buttons at the bottom.
bool IsTooLargeForScreen(int width, int height) {
  constexpr int titleBar = 40;
  SDL_Rect room;
  return SDL_GetDisplayUsableBounds(0, &room) == 0 && (room.w < width || room.h < height + titleBar);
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

}  // namespace

Window::Window(const std::string& title, int width, int height, Kind kind) : width(width), height(height) {
  if (kind == Kind::NoDrawing) return;
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  // Don't load any shaders: only videos need them, and compiling them takes 9 MB and a tenth of the startup time.
  SDL_SetHint(SDL_HINT_RENDER_OPENGL_SHADERS, "0");
  // Without this, the first tap after switching from another window would do nothing.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // Lets input methods, for example for Chinese, show unfinished text in their own window next to the field.
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");
  if (kind == Kind::Offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  ConnectToDisplay();
  const std::string system = SDL_GetCurrentVideoDriver();
  unseen = system == "offscreen";
  if (unseen) SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
  for (SDL_GLattr part : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(part, 8);

  // Without the OpenGL flag, SDL_CreateRenderer would destroy this window and load everything a second time.
  constexpr int centred = SDL_WINDOWPOS_CENTERED;
  const Uint32 filling = !unseen && IsTooLargeForScreen(width, height) ? SDL_WINDOW_MAXIMIZED : 0;
  const Uint32 flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | filling;
  window = SDL_CreateWindow(title.c_str(), centred, centred, width, height, flags | SDL_WINDOW_OPENGL);
  if (!window && system == "x11") {
    ConnectAgainByEgl();
    window = SDL_CreateWindow(title.c_str(), centred, centred, width, height, flags | SDL_WINDOW_OPENGL);
  }
  if (!window) window = SDL_CreateWindow(title.c_str(), centred, centred, width, height, flags);
  if (window) renderer = SDL_CreateRenderer(window, -1, unseen ? 0 : SDL_RENDERER_PRESENTVSYNC);
  SDL_RendererInfo info = {};
  if (renderer) SDL_GetRendererInfo(renderer, &info);
  bool usable = renderer && (!unseen || std::string(info.name) != "software");
  if (usable) {
    if (info.max_texture_width > 0) maxTextureSize = std::min(maxTextureSize, info.max_texture_width);
    preservesBackBuffer = UsesSoftwareRendering();
    // Don't do this earlier, so that the driver gets its large buffers straight from the system, which has already
    // filled them with zeros.
    Memory::RetainFreedMemory();
    return;
  }
  auto error = WindowError("No usable graphics driver (are libegl1 and libgl1-mesa-dri installed?)");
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
  SDL_Rect onePixel = {0, 0, 1, 1};
  Color32 pixel;
  if (renderer) SDL_RenderReadPixels(renderer, &onePixel, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
}

Picture Window::TakeScreenshot() const {
  if (!renderer) return {};
  int pixelWidth = PixelWidth(), pixelHeight = PixelHeight();
  std::vector<Color32> rows(size_t(pixelWidth) * pixelHeight);
  SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, rows.data(), pixelWidth * 4);
  for (auto& color : rows) color.a = 255;
  return {"screen", std::make_shared<Pixels>(pixelWidth, pixelHeight, std::move(rows))};
}
