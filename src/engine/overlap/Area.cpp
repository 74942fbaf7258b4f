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
    Vec2 along = to - from;
    float length = Dot(along, along);
    float part = length > 0 ? std::clamp(Dot(point - from, along) / length, 0.f, 1.f) : 0;
    return Distance(point, from + along * part);
  }
  bool Crosses(const AreaEdge& other) const {
    auto apart = [](const AreaEdge& edge, Vec2 a, Vec2 b) {
      return Cross(edge.to - edge.from, a - edge.from) * Cross(edge.to - edge.from, b - edge.from) < 0;
    };
    return apart(*this, other.from, other.to) && apart(other, from, to);
  }
};

AreaEdge EdgeOf(const AreaCorners& corners, size_t i) { return {corners[i], corners[(i + 1) % corners.size()]}; }

float DistanceOfEdges(const AreaEdge& a, const AreaEdge& b) {
  if (a.Crosses(b)) return 0;
  return std::min({a.DistanceTo(b.from), a.DistanceTo(b.to), b.DistanceTo(a.from), b.DistanceTo(a.to)});
}

float DistanceOfOutlines(const AreaCorners& a, const AreaCorners& b) {
  float nearest = std::numeric_limits<float>::max();
  for (size_t i = 0; i < a.size(); i++)
    for (size_t k = 0; k < b.size(); k++) nearest = std::min(nearest, DistanceOfEdges(EdgeOf(a, i), EdgeOf(b, k)));
  return nearest;
}

bool IsInside(Vec2 point, const AreaCorners& corners) {
  bool inside = false;
  for (size_t i = 0; i < corners.size(); i++) {
    auto [from, to] = EdgeOf(corners, i);
    if ((from.y > point.y) == (to.y > point.y)) continue;
    if (point.x < from.x + (point.y - from.y) / (to.y - from.y) * (to.x - from.x)) inside = !inside;
  }
  return inside;
}

std::pair<float, float> ProjectOnto(Vec2 direction, const AreaCorners& corners) {
  float least = Dot(direction, corners[0]), most = least;
  for (Vec2 corner : corners) {
    least = std::min(least, Dot(direction, corner));
    most = std::max(most, Dot(direction, corner));
  }
  return {least, most};
}

// Returns how far two overlapping polygons must move apart, by the shortest way perpendicular to one of their edges.
float PenetrationDepth(const AreaCorners& a, const AreaCorners& b) {
  float depth = std::numeric_limits<float>::max();
  for (const AreaCorners* corners : {&a, &b}) {
    for (size_t i = 0; i < corners->size(); i++) {
      auto [from, to] = EdgeOf(*corners, i);
      Vec2 normal = Vec2(to.y - from.y, from.x - to.x).Normalised();
      if (normal == Vec2()) continue;
      auto [leastA, mostA] = ProjectOnto(normal, a);
      auto [leastB, mostB] = ProjectOnto(normal, b);
      depth = std::min({depth, mostA - leastB, mostB - leastA});
    }
  }
  return depth;
}

}  // namespace

void ParseFieldValue(std::string_view text, AreaShape& shape) {
  if (text == "box") shape = AreaShape::Box;
  else if (text == "circle") shape = AreaShape::Circle;
  else if (text == "polygon") shape = AreaShape::Polygon;
  else throw ValueError("'" + std::string(text) + "' is not box, circle or polygon");
}

Area::Outline Area::WorldOutline() const {
  Rect own = object->LocalRect();
  Vec2 centre = own.Centre() + areaCentre;
  Transform toCanvas = object->LocalToCanvas();
  float worldUnit = Stage::CanvasUnitsPerWorldUnit();

  if (area == AreaShape::Circle) {
    float radius = areaRadius > 0 ? areaRadius : std::min(own.width, own.height) / 2;
    float scale = std::max(toCanvas.Direction({1, 0}).Length(), toCanvas.Direction({0, 1}).Length());
    return {{toCanvas.Point(centre) / worldUnit}, radius * scale / worldUnit};
  }
  AreaCorners corners = area == AreaShape::Polygon ? areaCorners : AreaCorners();
  if (corners.empty()) {
    Vec2 half = (areaSize == Vec2() ? own.Size() : areaSize) / 2;
    corners = {{-half.x, -half.y}, {-half.x, half.y}, half, {half.x, -half.y}};
  }
  for (Vec2& corner : corners) corner = toCanvas.Point(centre + corner) / worldUnit;
  return {corners, 0};
}

Rect Area::Bounds() const {
  Outline outline = WorldOutline();
  auto [left, right] = ProjectOnto({1, 0}, outline.corners);
  auto [bottom, top] = ProjectOnto({0, 1}, outline.corners);
  float radius = outline.radius;
  return Rect::FromEdges(left - radius, bottom - radius, right + radius, top + radius);
}

float Area::Distance(const Outline& a, const Outline& b) {
  float distance = DistanceOfOutlines(a.corners, b.corners);
  if (distance == 0 || IsInside(a.corners[0], b.corners) || IsInside(b.corners[0], a.corners)) {
    bool bothCircles = a.corners.size() == 1 && b.corners.size() == 1;
    distance = bothCircles ? 0 : -PenetrationDepth(a.corners, b.corners);
  }
  return distance - a.radius - b.radius;
}

bool Area::Contains(Vec2 pointInWorldUnits) const {
  return IsOn() && Distance(WorldOutline(), {{pointInWorldUnits}}) <= areaTouchTolerance;
}

float Distance(const Area& a, const Area& b) { return Area::Distance(a.WorldOutline(), b.WorldOutline()); }

bool Overlap(const Area& a, const Area& b) { return a.IsOn() && b.IsOn() && Distance(a, b) <= areaTouchTolerance; }
