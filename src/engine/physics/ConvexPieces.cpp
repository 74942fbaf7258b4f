#include "engine/physics/ConvexPieces.h"

#include <optional>

namespace Contours {
namespace {

constexpr size_t maxCorners = 8;

// Returns a positive number if the path from a via b to c turns left.
float Bend(Vec2 a, Vec2 b, Vec2 c) { return Cross(b - a, c - b); }

float DistanceToSegment(Vec2 point, Vec2 from, Vec2 to) {
  Vec2 way = to - from;
  float along = way == Vec2() ? 0 : std::clamp(Dot(point - from, way) / Dot(way, way), 0.f, 1.f);
  return Distance(point, from + way * along);
}

// Adds to `kept` the points that must stay, from `first` up to, but not including, `last`.
void SimplifyBetween(const Contour& contour, size_t first, size_t last, float tolerance, Contour& kept) {
  size_t farthest = first;
  float largest = tolerance;
  for (size_t i = first + 1; i < last; i++) {
    float distance = DistanceToSegment(contour[i], contour[first], contour[last % contour.size()]);
    if (distance > largest) largest = distance, farthest = i;
  }
  if (farthest == first) return kept.push_back(contour[first]);
  SimplifyBetween(contour, first, farthest, tolerance, kept);
  SimplifyBetween(contour, farthest, last, tolerance, kept);
}

ConvexPiece TriangleAt(const Contour& contour, size_t i) {
  size_t count = contour.size();
  return {contour[(i + count - 1) % count], contour[i], contour[(i + 1) % count]};
}

// Returns true if this corner can be cut off: it points outwards, and its triangle contains no other point.
bool IsEar(const ConvexPiece& corner, const Contour& contour) {
  Vec2 a = corner[0], b = corner[1], c = corner[2];
  return Bend(a, b, c) > 0 && std::ranges::none_of(contour, [&](Vec2 p) {
           return p != a && p != b && p != c && Bend(a, b, p) >= 0 && Bend(b, c, p) >= 0 && Bend(c, a, p) >= 0;
         });
}

// Cuts the contour into triangles. Makes the shortest cuts first, to avoid slivers.
std::vector<ConvexPiece> Triangles(Contour rest) {
  std::vector<ConvexPiece> triangles;
  while (rest.size() >= 3) {
    std::optional<size_t> ear;
    size_t flattest = 0;
    float shortestCut = INFINITY, smallestArea = INFINITY;
    for (size_t i = 0; i < rest.size(); i++) {
      ConvexPiece corner = TriangleAt(rest, i);
      float cut = Distance(corner[0], corner[2]), area = std::abs(AreaOf(corner));
      if (cut < shortestCut && IsEar(corner, rest)) shortestCut = cut, ear = i;
      if (area < smallestArea) smallestArea = area, flattest = i;
    }
    if (ear) triangles.push_back(TriangleAt(rest, *ear));
    // If simplifying has made a thin part intersect itself, there may be no ear. In that case, drop the flattest
    // corner.
    rest.erase(rest.begin() + long(ear.value_or(flattest)));
  }
  return triangles;
}

bool IsConvex(const Contour& contour) {
  for (size_t i = 0; i < contour.size(); i++)
    if (AreaOf(TriangleAt(contour, i)) < 0) return false;
  return true;
}

// Merges two pieces if they share an edge and the result is convex.
std::optional<ConvexPiece> Joined(const ConvexPiece& a, const ConvexPiece& b) {
  if (a.size() + b.size() - 2 > maxCorners) return {};
  for (size_t i = 0; i < a.size(); i++)
    for (size_t j = 0; j < b.size(); j++) {
      if (a[i] != b[(j + 1) % b.size()] || a[(i + 1) % a.size()] != b[j]) continue;
      ConvexPiece both;
      for (size_t n = 1; n < a.size(); n++) both.push_back(a[(i + n) % a.size()]);
      for (size_t n = 1; n < b.size(); n++) both.push_back(b[(j + n) % b.size()]);
      return IsConvex(both) ? std::optional(both) : std::nullopt;
    }
  return {};
}

}  // namespace

float AreaOf(const Contour& contour) {
  float twice = 0;
  for (size_t i = 2; i < contour.size(); i++) twice += Bend(contour[0], contour[i - 1], contour[i]);
  return twice / 2;
}

Contour Simplified(const Contour& contour, float tolerance) {
  Contour kept;
  if (!contour.empty()) SimplifyBetween(contour, 0, contour.size(), tolerance, kept);
  return kept;
}

std::vector<ConvexPiece> CutIntoConvexPieces(const Contour& contour) {
  std::vector<ConvexPiece> pieces = Triangles(contour);
  for (size_t i = 0; i < pieces.size(); i++)
    for (size_t j = i + 1; j < pieces.size(); j++)
      if (auto both = Joined(pieces[i], pieces[j])) {
        pieces[i] = std::move(*both);
        pieces.erase(pieces.begin() + long(j));
        j = i;  // start again, because the merged piece has new neighbours
      }
  return pieces;
}

}  // namespace Contours
