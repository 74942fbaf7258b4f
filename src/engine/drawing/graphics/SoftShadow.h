// Soft shadows of rounded rectangles: one small made picture of a corner, stretched over nine parts.
#pragma once

#include <optional>

#include "engine/drawing/graphics/Shapes.h"
#include "engine/drawing/pictures/Picture.h"

// A blur with a standard deviation of half the softness. The mesh is white. With `covering`, from the shadow to an
// opaque shape like `box` that lies over it, most of what that hides is left out.
void MakeSoftShadow(const RoundBox& box, float softness, std::optional<Vec2> covering, Mesh& mesh, Picture& picture);
