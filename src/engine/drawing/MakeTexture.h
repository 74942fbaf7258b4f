// Creates textures in the driver's memory, with an alpha channel.
#pragma once

#include <SDL.h>

// Returns null if the driver has no memory left.
inline SDL_Texture* MakeTexture(SDL_Renderer* driver, int width, int height,
                                SDL_TextureAccess access = SDL_TEXTUREACCESS_STATIC) {
  SDL_Texture* texture = SDL_CreateTexture(driver, SDL_PIXELFORMAT_RGBA32, access, width, height);
  SDL_GL_UnbindTexture(texture);  // or SDL would think texturing is still on, and draw the next shapes without textures
  return texture;
}
