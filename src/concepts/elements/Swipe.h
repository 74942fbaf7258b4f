// A fast finger can cross several tiles, cells or segments between two events.
#pragma once

#include <vector>

#include "engine/values/Geometry.h"

// Returns points on the way to `to` that are close enough together not to miss any tile. `from` isn't one of them,
// because the last event has already handled it.
inline std::vector<Vec2> PointsOnSwipe(Vec2 from, Vec2 to) {
  constexpr float stepLength = 16;
  const int stepCount = 1 + Distance(from, to) / stepLength;
  std::vector<Vec2> points;
  for (int i = 1; i <= stepCount; i++) points.push_back(Lerp(from, to, float(i) / stepCount));
  return points;
}
