// Turns SDL's events into ours. The frame loop hands on every event.
#pragma once

#include <SDL.h>

#include "engine/values/Geometry.h"

// `windowSize` is in SDL's own units, not in pixels.
void HandleSdlEvent(const SDL_Event& event, Vec2 windowSize);
