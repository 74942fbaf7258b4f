// Turns SDL's events into ours. The frame loop hands on every event.
#pragma once

#include <SDL.h>

#include "engine/values/Geometry.h"

// `windowSize` is in SDL's own units, not in pixels. Its points count from the top left.
Vec2 WindowToCanvas(Vec2 point, Vec2 windowSize);
Vec2 CanvasToWindow(Vec2 point, Vec2 windowSize);
void HandleSdlEvent(const SDL_Event& event, Vec2 windowSize);
