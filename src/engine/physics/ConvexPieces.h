// Plane geometry that turns a traced contour into what a physics world can use.
#pragma once

#include <vector>

#include "engine/values/Geometry.h"

using ConvexPiece = std::vector<Vec2>;  // counter-clockwise, three to eight corners

namespace Contours {

using Contour = std::vector<Vec2>;  // closed, counter-clockwise

float AreaOf(const Contour& contour);
// Without the points that lie within `tolerance` of the line between those that stay.
Contour Simplified(const Contour& contour, float tolerance);
// Few pieces that together fill the contour.
std::vector<ConvexPiece> CutIntoConvexPieces(const Contour& contour);

}  // namespace Contours
