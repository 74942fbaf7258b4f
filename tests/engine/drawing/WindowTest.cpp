#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/drawing/Blending.h"
#include "engine/drawing/Window.h"
#include "support/browser/Display.h"

// Many remote desktops lack GLX. By default, SDL would then draw in software, which can't blend as letters need it, so
// each letter would be a black box.
TEST(Window, CanBlendLettersEvenWithoutGlx) {
  ASSERT_FALSE(SDL_WasInit(SDL_INIT_VIDEO));
  const Display display({"-screen", "0", "320x200x16", "-extension", "GLX"});
  setenv("DISPLAY", display.name.c_str(), 1);
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
  {
    const Window window("test", 100, 100, Window::Kind::Shown);
    const int error = SDL_SetRenderDrawBlendMode(window.Driver(), PremultipliedBlending());
    EXPECT_EQ(error, 0);
  }
  SDL_SetHint(SDL_HINT_VIDEODRIVER, nullptr);
  unsetenv("DISPLAY");
}
