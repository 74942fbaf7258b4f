// Soft shadows of rounded rectangles, made of one small generated picture of a corner, stretched over nine parts.
#pragma once

#include <optional>

#include "engine/drawing/graphics/Shapes.h"
#include "engine/drawing/pictures/Picture.h"

// Blurs with a standard deviation of half the softness. The mesh is white. If an opaque shape like `box` is drawn over
// the shadow, pass its offset from the shadow as `covering`: most of what it hides is then left out.
void MakeSoftShadow(const RoundBox& box, float softness, std::optional<Vec2> covering, Mesh& mesh, Picture& picture);
