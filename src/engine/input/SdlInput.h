// Translates SDL's events into ours. Application passes on every event.
#pragma once

#include <SDL.h>

#include "engine/values/Geometry.h"

// Window points count from the top left. They and `windowSize` are in SDL's window units, not in pixels.
Vec2 WindowToCanvas(Vec2 point, Vec2 windowSize);
Vec2 CanvasToWindow(Vec2 point, Vec2 windowSize);
void HandleSdlEvent(const SDL_Event& event, Vec2 windowSize);
