// Points, rectangles and 2D transforms. x points right, y points up.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}

  constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
  constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  constexpr Vec2& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vec2&) const = default;

  float Length() const { return std::hypot(x, y); }
  Vec2 Normalised() const {
    float length = Length();
    return length > 0 ? *this / length : Vec2();
  }
};

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }

// An axis-aligned rectangle, given by its bottom left corner and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr float Left() const { return x; }
  constexpr float Right() const { return x + width; }
  constexpr float Bottom() const { return y; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Position() const { return {x, y}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  constexpr bool Overlaps(const Rect& o) const {
    return x <= o.Right() && o.x <= Right() && y <= o.Top() && o.y <= Top();
  }
  constexpr bool operator==(const Rect&) const = default;

  static constexpr Rect FromEdges(float left, float bottom, float right, float top) {
    return {left, bottom, right - left, top - bottom};
  }
};

// Returns the smallest rectangle around both. Ignores `a` if it's empty, so that a loop can start with an empty one.
constexpr Rect UnionOf(const Rect& a, const Rect& b) {
  if (a.width <= 0 || a.height <= 0) return b;
  return Rect::FromEdges(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.Right(), b.Right()),
                         std::max(a.Top(), b.Top()));
}

// Returns a rectangle without a width or height if the two don't overlap.
constexpr Rect IntersectionOf(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x);
  const float bottom = std::max(a.y, b.y);
  const float right = std::max(left, std::min(a.Right(), b.Right()));
  const float top = std::max(bottom, std::min(a.Top(), b.Top()));
  return Rect::FromEdges(left, bottom, right, top);
}

// The margins or padding of a box.
struct Edges {
  float left = 0, right = 0, top = 0, bottom = 0;
  constexpr bool operator==(const Edges&) const = default;
};

// Scales, rotates and moves: maps p to (a·p.x + c·p.y + x, b·p.x + d·p.y + y).
struct Transform {
  float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

  static Transform Of(Vec2 position, float degrees, Vec2 scale) {
    const float radians = degrees * std::numbers::pi_v<float> / 180;
    // Most objects aren't rotated, so save the time for them.
    const float cosine = degrees == 0 ? 1 : std::cos(radians);
    const float sine = degrees == 0 ? 0 : std::sin(radians);
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, position.x, position.y};
  }
  constexpr Vec2 Point(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
  constexpr Vec2 Direction(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
  // Applies `inner` first, then this.
  constexpr Transform operator*(const Transform& inner) const {
    const Vec2 xAxis = Direction({inner.a, inner.b});
    const Vec2 yAxis = Direction({inner.c, inner.d});
    const Vec2 origin = Point({inner.x, inner.y});
    return {xAxis.x, xAxis.y, yAxis.x, yAxis.y, origin.x, origin.y};
  }
  constexpr float Determinant() const { return a * d - b * c; }
  // Returns the identity if this transform scales the width or the height to 0, because it has no inverse then.
  constexpr Transform Inverse() const {
    float det = Determinant();
    if (det == 0) return {};
    float ia = d / det, ib = -b / det, ic = -c / det, id = a / det;
    return {ia, ib, ic, id, -(ia * x + ic * y), -(ib * x + id * y)};
  }
  constexpr bool operator==(const Transform&) const = default;
};
