#include "engine/physics/ConvexPieces.h"

#include <optional>

namespace Contours {
namespace {

constexpr size_t maxCorners = 8;

// Returns a positive number if the path from a via b to c turns left.
float Bend(Vec2 a, Vec2 b, Vec2 c) { return Cross(b - a, c - b); }

float DistanceToSegment(Vec2 point, Vec2 from, Vec2 to) {
  const Vec2 segment = to - from;
  if (segment == Vec2()) return Distance(point, from);
  const float fraction = std::clamp(Dot(point - from, segment) / Dot(segment, segment), 0.f, 1.f);
  return Distance(point, from + segment * fraction);
}

// Adds to `kept` the points that must stay, from `first` up to, but not including, `last`.
void SimplifyBetween(const Contour& contour, size_t first, size_t last, float tolerance, Contour& kept) {
  std::optional<size_t> farthest;
  float largestDistance = tolerance;
  for (size_t i = first + 1; i < last; i++) {
    const float distance = DistanceToSegment(contour[i], contour[first], contour[last % contour.size()]);
    if (distance <= largestDistance) continue;
    largestDistance = distance;
    farthest = i;
  }
  if (!farthest) return kept.push_back(contour[first]);
  SimplifyBetween(contour, first, *farthest, tolerance, kept);
  SimplifyBetween(contour, *farthest, last, tolerance, kept);
}

ConvexPiece TriangleAt(const Contour& contour, size_t i) {
  const size_t count = contour.size();
  return {contour[(i + count - 1) % count], contour[i], contour[(i + 1) % count]};
}

// Returns true if this corner can be cut off: it points outwards, and its triangle contains no other point.
bool IsEar(const ConvexPiece& triangle, const Contour& contour) {
  const Vec2 a = triangle[0];
  const Vec2 b = triangle[1];
  const Vec2 c = triangle[2];
  auto isInTriangle = [&](Vec2 point) {
    const bool isCorner = point == a || point == b || point == c;
    return !isCorner && Bend(a, b, point) >= 0 && Bend(b, c, point) >= 0 && Bend(c, a, point) >= 0;
  };
  const bool pointsOutwards = Bend(a, b, c) > 0;
  return pointsOutwards && std::ranges::none_of(contour, isInTriangle);
}

// Returns the ear with the shortest cut, to avoid slivers.
std::optional<size_t> FindEar(const Contour& contour) {
  std::optional<size_t> ear;
  float shortestCut = INFINITY;
  for (size_t i = 0; i < contour.size(); i++) {
    const ConvexPiece triangle = TriangleAt(contour, i);
    const float cut = Distance(triangle[0], triangle[2]);
    if (cut >= shortestCut || !IsEar(triangle, contour)) continue;
    shortestCut = cut;
    ear = i;
  }
  return ear;
}

size_t FlattestCorner(const Contour& contour) {
  size_t flattest = 0;
  float smallestArea = INFINITY;
  for (size_t i = 0; i < contour.size(); i++) {
    const float area = std::abs(AreaOf(TriangleAt(contour, i)));
    if (area >= smallestArea) continue;
    smallestArea = area;
    flattest = i;
  }
  return flattest;
}

std::vector<ConvexPiece> CutIntoTriangles(Contour rest) {
  std::vector<ConvexPiece> triangles;
  while (rest.size() >= 3) {
    const std::optional<size_t> ear = FindEar(rest);
    if (ear) triangles.push_back(TriangleAt(rest, *ear));
    // If simplifying has made a thin part intersect itself, there may be no ear. In that case, drop the flattest
    // corner.
    const size_t removed = ear ? *ear : FlattestCorner(rest);
    rest.erase(rest.begin() + long(removed));
  }
  return triangles;
}

bool IsConvex(const Contour& contour) {
  for (size_t i = 0; i < contour.size(); i++) {
    if (AreaOf(TriangleAt(contour, i)) < 0) return false;
  }
  return true;
}

// Joins two pieces at the edge that begins at these corners, and runs in opposite directions in the two pieces. Each of
// them leaves out the corner where its edge begins, because the other piece has it, too.
ConvexPiece JoinAt(const ConvexPiece& a, size_t cornerOfA, const ConvexPiece& b, size_t cornerOfB) {
  ConvexPiece joined;
  for (size_t n = 1; n < a.size(); n++) joined.push_back(a[(cornerOfA + n) % a.size()]);
  for (size_t n = 1; n < b.size(); n++) joined.push_back(b[(cornerOfB + n) % b.size()]);
  return joined;
}

// Merges two pieces if they share an edge and the result is convex.
std::optional<ConvexPiece> Joined(const ConvexPiece& a, const ConvexPiece& b) {
  const size_t joinedSize = a.size() + b.size() - 2;  // they share two corners
  if (joinedSize > maxCorners) return {};
  for (size_t i = 0; i < a.size(); i++) {
    for (size_t j = 0; j < b.size(); j++) {
      const bool shareEdge = a[i] == b[(j + 1) % b.size()] && a[(i + 1) % a.size()] == b[j];
      if (!shareEdge) continue;
      const ConvexPiece joined = JoinAt(a, i, b, j);
      return IsConvex(joined) ? std::optional(joined) : std::nullopt;
    }
  }
  return {};
}

}  // namespace

float AreaOf(const Contour& contour) {
  float doubleArea = 0;
  for (size_t i = 2; i < contour.size(); i++) doubleArea += Bend(contour[0], contour[i - 1], contour[i]);
  return doubleArea / 2;
}

Contour Simplified(const Contour& contour, float tolerance) {
  Contour kept;
  if (!contour.empty()) SimplifyBetween(contour, 0, contour.size(), tolerance, kept);
  return kept;
}

std::vector<ConvexPiece> CutIntoConvexPieces(const Contour& contour) {
  std::vector<ConvexPiece> pieces = CutIntoTriangles(contour);
  for (size_t i = 0; i < pieces.size(); i++) {
    size_t other = i + 1;
    while (other < pieces.size()) {
      std::optional<ConvexPiece> joined = Joined(pieces[i], pieces[other]);
      if (!joined) {
        other++;
        continue;
      }
      pieces[i] = std::move(*joined);
      pieces.erase(pieces.begin() + long(other));
      other = i + 1;  // start again, because the merged piece has new neighbours
    }
  }
  return pieces;
}

}  // namespace Contours
