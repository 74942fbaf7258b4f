// Soft shadows of rounded rectangles: one small made picture of a corner, stretched over nine parts.
#pragma once

#include "engine/drawing/graphics/Shapes.h"
#include "engine/drawing/pictures/Picture.h"

// A blur with a standard deviation of half the softness. The mesh is white.
void MakeSoftShadow(const RoundBox& box, float softness, Mesh& mesh, Picture& picture);
