// The outline of what is opaque in a picture, without its holes and specks, cut into convex pieces.
#pragma once

#include "engine/drawing/pictures/Picture.h"
#include "engine/physics/ConvexPieces.h"

// From (0, 0) at the picture's bottom left to (1, 1). Traced at the first call, and kept as long as the picture's
// pixels are. A picture in which nothing is opaque has no pieces.
const std::vector<ConvexPiece>& PictureOutline(const Picture& picture);
