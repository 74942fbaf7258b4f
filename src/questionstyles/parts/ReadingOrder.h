// Finds the reading order of pieces that the child has dropped on or near some rows.
#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

// Returns the indices of the places, row by row and from left to right. Each place belongs to its nearest row; places
// that are `reach` or more below the last row are left out. The rows must be sorted from top to bottom, and share the
// places' local space.
std::vector<int> IndicesInReadingOrder(const std::vector<Vec2>& places, const std::vector<Ref<SceneObject>>& rows,
                                       float reach);
