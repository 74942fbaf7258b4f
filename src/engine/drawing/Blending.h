// Everything is drawn with colours already multiplied by their opacity: pictures drawn to the side
// and laid over later would get dark rims otherwise.
#pragma once

#include <SDL.h>

inline SDL_BlendMode PremultipliedBlending() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                    SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}
