// How textures are made: in the driver's memory, for colours with an opacity.
#pragma once

#include <SDL.h>

// None if the driver has no room for it.
inline SDL_Texture* MakeTexture(SDL_Renderer* driver, int width, int height,
                                SDL_TextureAccess access = SDL_TEXTUREACCESS_STATIC) {
  SDL_Texture* texture = SDL_CreateTexture(driver, SDL_PIXELFORMAT_RGBA32, access, width, height);
  SDL_GL_UnbindTexture(texture);  // or SDL believes that it can go on with textures, and the next shapes have none
  return texture;
}
