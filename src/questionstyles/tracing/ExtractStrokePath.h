// Works out the path along one stroke of a character from its picture. In the picture, a dark dot marks the start of
// the stroke, and a white one its end.
#pragma once

#include <vector>

#include "engine/drawing/pictures/Picture.h"

// Returns points from start to end, about `step` pixels apart, measured in pixels from the bottom left corner. Returns
// an empty path if the picture has no start marker.
std::vector<Vec2> ExtractStrokePath(const Picture& stroke, float step);
