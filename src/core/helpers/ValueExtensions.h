// Small operations on numbers, dates and places.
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

// The largest possible value wins when the limits are the wrong way round.
template <class T>
T ToRange(T number, std::type_identity_t<T> min, std::type_identity_t<T> max) {
  return std::min(max, std::max(min, number));
}

// Halves go to the even neighbour: 0.125 gives 12.
inline int ToPercent(float number) { return int(std::nearbyint(number * 100)); }

// As documents store it: "7.50", and "0" for none.
inline std::string ToCultureInvariantString(const std::optional<Decimal>& number) {
  return number.value_or(0).ToString();
}

}  // namespace NumberExtensions

inline namespace DateExtensions {

// The end counts, the start doesn't.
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
