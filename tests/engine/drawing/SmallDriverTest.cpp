// Simulates a small computer whose driver doesn't support large textures.
#include <SDL.h>
#include <dlfcn.h>

#include "engine/SmallStage.h"

static int maxTextureSize = 0;  // 0 means this machine's real limit

// These two replace SDL's own functions, even for the code under test.
int SDL_GetRendererInfo(SDL_Renderer* renderer, SDL_RendererInfo* info) {
  static auto* real = reinterpret_cast<decltype(&SDL_GetRendererInfo)>(dlsym(RTLD_NEXT, "SDL_GetRendererInfo"));
  const int result = real(renderer, info);
  if (maxTextureSize > 0) {
    info->max_texture_width = maxTextureSize;
    info->max_texture_height = maxTextureSize;
  }
  return result;
}
SDL_Texture* SDL_CreateTexture(SDL_Renderer* renderer, Uint32 format, int access, int width, int height) {
  static auto* real = reinterpret_cast<decltype(&SDL_CreateTexture)>(dlsym(RTLD_NEXT, "SDL_CreateTexture"));
  const bool isTooLarge = maxTextureSize > 0 && std::max(width, height) > maxTextureSize;
  return isTooLarge ? nullptr : real(renderer, format, access, width, height);
}

struct SmallDriver : SmallStage {
  SmallDriver() { maxTextureSize = 1024; }
  ~SmallDriver() { maxTextureSize = 0; }
};

TEST_F(SmallDriver, ShowsLargePicturesToo) {
  pictures["drawing"] = Svg(R"(<rect width="100" height="100" fill="#f00"/>)");
  pictures["pixels"] = Picture::Blank("pixels", 1500, 10, {255, 0, 0});
  for (const char* picture : {"drawing", "pixels"}) {
    Show(std::string(R"(<image size="3000 3000" picture=")") + picture + R"("/>)");
    EXPECT_TRUE(Looks(Tree().TakeScreenshot().Pixel(50, 50), 0xFF0000)) << picture;
  }
}
