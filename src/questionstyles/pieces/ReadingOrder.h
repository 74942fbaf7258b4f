// In which order one reads pieces that lie loosely on or near some rows.
#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

// The indices of the places, row by row and from left to right. Each counts for its nearest row; those that lie
// `reach` or more below the last row are left out. The rows stand from top to bottom, in the space of the places.
std::vector<int> InReadingOrder(const std::vector<Vec2>& places, const std::vector<Ref<SceneObject>>& rows,
                                float reach);
