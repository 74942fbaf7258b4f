// The outline of a picture's opaque parts, without holes and specks, cut into convex pieces.
#pragma once

#include "engine/drawing/pictures/Picture.h"
#include "engine/physics/ConvexPieces.h"

// Returns the outline's pieces. Their coordinates go from (0, 0) at the picture's bottom left to (1, 1) at its top
// right. The outline is traced on the first call, and then cached until the picture's pixels change. A picture without
// any opaque part has no pieces.
const std::vector<ConvexPiece>& NormalisedOutlinePieces(const Picture& picture);
