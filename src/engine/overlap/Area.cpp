#include "engine/overlap/Area.h"

#include <limits>

#include "engine/objects/Stage.h"

COMPONENT(Area)
ATTRIBUTE(area, "Area")

namespace {

using AreaCorners = std::vector<Vec2>;
constexpr float areaTouchTolerance = 1e-4f;  // rounding errors may leave this much between two areas that touch

struct AreaEdge {
  Vec2 from, to;

  float DistanceTo(Vec2 point) const {
    const Vec2 edge = to - from;
    const float squaredLength = Dot(edge, edge);
    const float fraction = squaredLength > 0 ? std::clamp(Dot(point - from, edge) / squaredLength, 0.f, 1.f) : 0;
    return Distance(point, from + edge * fraction);
  }
  bool Crosses(const AreaEdge& other) const { return Separates(other.from, other.to) && other.Separates(from, to); }

 private:
  // Returns true if the points are on different sides of the line through this edge.
  bool Separates(Vec2 a, Vec2 b) const { return Cross(to - from, a - from) * Cross(to - from, b - from) < 0; }
};

AreaEdge EdgeOf(const AreaCorners& corners, size_t i) { return {corners[i], corners[(i + 1) % corners.size()]}; }

float DistanceOfEdges(const AreaEdge& a, const AreaEdge& b) {
  if (a.Crosses(b)) return 0;
  return std::min({a.DistanceTo(b.from), a.DistanceTo(b.to), b.DistanceTo(a.from), b.DistanceTo(a.to)});
}

float DistanceOfOutlines(const AreaCorners& a, const AreaCorners& b) {
  float shortest = std::numeric_limits<float>::max();
  for (size_t i = 0; i < a.size(); i++) {
    for (size_t k = 0; k < b.size(); k++) shortest = std::min(shortest, DistanceOfEdges(EdgeOf(a, i), EdgeOf(b, k)));
  }
  return shortest;
}

// A point is inside if a line from it to the right crosses the outline an odd number of times.
bool IsInside(Vec2 point, const AreaCorners& corners) {
  bool isInside = false;
  for (size_t i = 0; i < corners.size(); i++) {
    const auto [from, to] = EdgeOf(corners, i);
    const bool reachesHeight = (from.y > point.y) != (to.y > point.y);
    if (!reachesHeight) continue;
    const float crossingX = from.x + (point.y - from.y) / (to.y - from.y) * (to.x - from.x);
    if (point.x < crossingX) isInside = !isInside;
  }
  return isInside;
}

// Returns the range of the corners' positions along this direction.
std::pair<float, float> ProjectOnto(Vec2 direction, const AreaCorners& corners) {
  float lowest = Dot(direction, corners[0]);
  float highest = lowest;
  for (Vec2 corner : corners) {
    const float position = Dot(direction, corner);
    lowest = std::min(lowest, position);
    highest = std::max(highest, position);
  }
  return {lowest, highest};
}

// Returns how far two overlapping polygons must move apart, by the shortest way perpendicular to one of their edges.
float PenetrationDepth(const AreaCorners& a, const AreaCorners& b) {
  float depth = std::numeric_limits<float>::max();
  for (const AreaCorners* corners : {&a, &b}) {
    for (size_t i = 0; i < corners->size(); i++) {
      const auto [from, to] = EdgeOf(*corners, i);
      const Vec2 normal = Vec2(to.y - from.y, from.x - to.x).Normalised();
      if (normal == Vec2()) continue;
      const auto [lowestA, highestA] = ProjectOnto(normal, a);
      const auto [lowestB, highestB] = ProjectOnto(normal, b);
      depth = std::min({depth, highestA - lowestB, highestB - lowestA});
    }
  }
  return depth;
}

// Returns the distance between two polygons, or minus the depth of their overlap. Both may also be single points.
float SignedDistance(const AreaCorners& a, const AreaCorners& b) {
  const float distance = DistanceOfOutlines(a, b);
  const bool overlap = distance == 0 || IsInside(a[0], b) || IsInside(b[0], a);
  if (!overlap) return distance;
  const bool areBothPoints = a.size() == 1 && b.size() == 1;  // at the same position
  return areBothPoints ? 0 : -PenetrationDepth(a, b);
}

}  // namespace

void ParseFieldValue(std::string_view text, AreaShape& shape) {
  if (text == "box") shape = AreaShape::Box;
  else if (text == "circle") shape = AreaShape::Circle;
  else if (text == "polygon") shape = AreaShape::Polygon;
  else throw ValueError("'" + std::string(text) + "' is not box, circle or polygon");
}

// Returns the corners of a box or a polygon, in local units, relative to the area's centre.
std::vector<Vec2> Area::LocalCorners() const {
  if (area == AreaShape::Polygon && !areaCorners.empty()) return areaCorners;
  const Vec2 size = areaSize == Vec2() ? object->LocalRect().Size() : areaSize;
  const Vec2 half = size / 2;
  return {{-half.x, -half.y}, {-half.x, half.y}, half, {half.x, -half.y}};
}

Area::Outline Area::WorldOutline() const {
  const Rect rect = object->LocalRect();
  const Vec2 centre = rect.Centre() + areaCentre;
  const Transform toCanvas = object->LocalToCanvas();
  const float worldUnit = Stage::CanvasUnitsPerWorldUnit();
  if (area == AreaShape::Circle) {
    const float radius = areaRadius > 0 ? areaRadius : std::min(rect.width, rect.height) / 2;
    const float scale = std::max(toCanvas.Direction({1, 0}).Length(), toCanvas.Direction({0, 1}).Length());
    return {{toCanvas.Point(centre) / worldUnit}, radius * scale / worldUnit};
  }

  AreaCorners corners = LocalCorners();
  for (Vec2& corner : corners) corner = toCanvas.Point(centre + corner) / worldUnit;
  return {corners, 0};
}

Rect Area::Bounds() const {
  const Outline outline = WorldOutline();
  const auto [left, right] = ProjectOnto({1, 0}, outline.corners);
  const auto [bottom, top] = ProjectOnto({0, 1}, outline.corners);
  const float radius = outline.radius;
  return Rect::FromEdges(left - radius, bottom - radius, right + radius, top + radius);
}

// A circle is a single corner with a radius.
float Area::Distance(const Outline& a, const Outline& b) {
  return SignedDistance(a.corners, b.corners) - a.radius - b.radius;
}

bool Area::Contains(Vec2 pointInWorldUnits) const {
  if (!IsOn()) return false;
  const Outline point = {.corners = {pointInWorldUnits}};
  return Distance(WorldOutline(), point) <= areaTouchTolerance;
}

float Distance(const Area& a, const Area& b) { return Area::Distance(a.WorldOutline(), b.WorldOutline()); }

bool Overlap(const Area& a, const Area& b) { return a.IsOn() && b.IsOn() && Distance(a, b) <= areaTouchTolerance; }
