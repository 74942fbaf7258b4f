// Everything is drawn in premultiplied colours. Otherwise, faded groups would get dark edges, because they are drawn
// into a texture first.
#pragma once

#include <SDL.h>

inline SDL_BlendMode PremultipliedBlending() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                    SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}
