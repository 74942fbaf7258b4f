// Turns a traced contour into convex pieces, as the physics engine needs them.
#pragma once

#include <vector>

#include "engine/values/Geometry.h"

using ConvexPiece = std::vector<Vec2>;  // counter-clockwise, three to eight corners

namespace Contours {

using Contour = std::vector<Vec2>;  // closed, counter-clockwise

float AreaOf(const Contour& contour);
// Removes the points that are within `tolerance` of the line between the remaining ones.
Contour Simplified(const Contour& contour, float tolerance);
// Returns a small number of pieces that together fill the contour.
std::vector<ConvexPiece> CutIntoConvexPieces(const Contour& contour);

}  // namespace Contours
