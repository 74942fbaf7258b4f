// Soft shadows of rounded rectangles, made of one small generated picture of a corner, stretched over nine parts.
#pragma once

#include <optional>

#include "engine/drawing/graphics/Shapes.h"
#include "engine/drawing/pictures/Picture.h"

struct SoftShadow {
  Mesh mesh;
  Picture picture;
};

// Makes a white shadow, blurred with a standard deviation of half the softness. If an opaque shape like `box` will be
// drawn over the shadow, pass its offset from the shadow as `coverOffset`, to leave out most of the hidden part.
SoftShadow MakeSoftShadow(const RoundedRect& box, float softness, std::optional<Vec2> coverOffset);
