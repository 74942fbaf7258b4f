// Small functions for numbers, dates and positions.
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/values/DateTime.h"
#include "engine/values/Decimal.h"
#include "engine/values/Geometry.h"

inline namespace NumberExtensions {

// If min is greater than max, returns max.
template <class T>
T ToRange(T number, std::type_identity_t<T> min, std::type_identity_t<T> max) {
  return std::min(max, std::max(min, number));
}

// Rounds halves to the even neighbour: 0.125 gives 12.
inline int ToPercent(float number) { return int(std::nearbyint(number * 100)); }

// Returns the number as it is written in stored documents: "7.50", or "0" for nullopt.
inline std::string ToCultureInvariantString(const std::optional<Decimal>& number) {
  return number.value_or(0).ToString();
}

}  // namespace NumberExtensions

inline namespace DateExtensions {

// Includes the end, but not the start.
constexpr bool IsBetweenTwoDates(DateTime time, DateTime start, DateTime end) { return start < time && time <= end; }

}  // namespace DateExtensions

inline namespace VectorExtensions {

constexpr Vec2 Translate(Vec2 position, float x = 0, float y = 0) { return position + Vec2(x, y); }
inline Vec2 Round(Vec2 position) { return {std::nearbyint(position.x), std::nearbyint(position.y)}; }
inline double DistanceTo(Vec2 a, Vec2 b) { return std::hypot(double(a.x - b.x), double(a.y - b.y)); }
inline float DistanceToF(Vec2 a, Vec2 b) { return Distance(a, b); }
constexpr bool PointWithinRange(Vec2 a, Vec2 b, float radius) { return Dot(a - b, a - b) < radius * radius; }

}  // namespace VectorExtensions

namespace Util {
inline float GetDistanceBetween(Vec2 a, Vec2 b) { return Distance(a, b); }
}  // namespace Util
