// The way along one stroke of a character, worked out from its picture. A dark dot inside the stroke marks its start, a
// white one its end.
#pragma once

#include <vector>

#include "engine/drawing/pictures/Picture.h"

// From start to end, in pixels from the bottom left corner, about `step` pixels apart. Empty without a start marker.
std::vector<Vec2> StrokePath(const Picture& stroke, float step);
