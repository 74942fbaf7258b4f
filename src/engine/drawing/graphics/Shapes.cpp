#include "engine/drawing/graphics/Shapes.h"

namespace {

constexpr float shapesPi = std::numbers::pi_v<float>;

// Adds the points of an arc that begins at `startAngle` and turns by `sweep`, counter-clockwise, in radians.
void AddArc(std::vector<Vec2>& points, Vec2 centre, float radius, float startAngle, float sweep, int segments) {
  for (int i = 0; i <= segments; i++) {
    const float angle = startAngle + sweep * i / segments;
    points.push_back(centre + Vec2(std::cos(angle), std::sin(angle)) * radius);
  }
}

// Returns the position as fractions of the frame's width and height.
Vec2 FractionOfFrame(Vec2 position, const Rect& frame) {
  if (frame.width <= 0 || frame.height <= 0) return {};
  return {(position.x - frame.x) / frame.width, (position.y - frame.y) / frame.height};
}

}  // namespace

RoundedRect RoundedRect::Grown(float margin) const {
  RoundedRect grown({rect.x - margin, rect.y - margin, rect.width + 2 * margin, rect.height + 2 * margin}, radii);
  for (float& radius : grown.radii) {
    const bool isRound = radius > 0;
    if (isRound) radius = std::max(0.f, radius + margin);
  }
  return grown;
}

RoundedRect RoundedRect::WithFittedRadii() const {
  RoundedRect fitted = *this;
  const float maxRadius = std::max(0.f, std::min(rect.width, rect.height) / 2);
  for (float& radius : fitted.radii) radius = std::clamp(radius, 0.f, maxRadius);
  return fitted;
}

int CornerSegments(float radiusInPixels) {
  constexpr float tolerance = 0.2f;  // in pixels
  constexpr int maxSegments = 64;
  if (radiusInPixels <= tolerance) return 1;
  const float segmentAngle = 2 * std::acos(1 - tolerance / radiusInPixels);
  return std::clamp(int(std::ceil(shapesPi / 2 / segmentAngle)), 1, maxSegments);
}

std::vector<Vec2> OutlineOf(const RoundedRect& box, int cornerSegments) {
  constexpr float quarterTurn = shapesPi / 2;
  const Rect& rect = box.rect;
  const auto& [topRight, topLeft, bottomLeft, bottomRight] = box.radii;
  const Vec2 topRightCentre(rect.Right() - topRight, rect.Top() - topRight);
  const Vec2 topLeftCentre(rect.Left() + topLeft, rect.Top() - topLeft);
  const Vec2 bottomLeftCentre(rect.Left() + bottomLeft, rect.Bottom() + bottomLeft);
  const Vec2 bottomRightCentre(rect.Right() - bottomRight, rect.Bottom() + bottomRight);

  std::vector<Vec2> points;
  points.reserve(4 * size_t(cornerSegments + 1));
  AddArc(points, topRightCentre, topRight, 0, quarterTurn, cornerSegments);
  AddArc(points, topLeftCentre, topLeft, quarterTurn, quarterTurn, cornerSegments);
  AddArc(points, bottomLeftCentre, bottomLeft, 2 * quarterTurn, quarterTurn, cornerSegments);
  AddArc(points, bottomRightCentre, bottomRight, 3 * quarterTurn, quarterTurn, cornerSegments);
  return points;
}

std::vector<Vec2> CirclePoints(Vec2 centre, float radius, int segments) {
  std::vector<Vec2> points;
  AddArc(points, centre, radius, 0, 2 * shapesPi, std::max(segments, 3));
  points.pop_back();  // the same as the first
  return points;
}

void AddRect(Mesh& mesh, Rect rect, Color32 color, Rect uv) {
  const uint32_t first = mesh.AddVertex({rect.Left(), rect.Bottom()}, color, {uv.Left(), uv.Bottom()});
  mesh.AddVertex({rect.Right(), rect.Bottom()}, color, {uv.Right(), uv.Bottom()});
  mesh.AddVertex({rect.Right(), rect.Top()}, color, {uv.Right(), uv.Top()});
  mesh.AddVertex({rect.Left(), rect.Top()}, color, {uv.Left(), uv.Top()});
  mesh.AddTriangle(first, first + 1, first + 2);
  mesh.AddTriangle(first, first + 2, first + 3);
}

void AddPolygon(Mesh& mesh, std::span<const Vec2> outline, Color32 color, Rect pictureRect) {
  if (outline.size() < 3) return;
  uint32_t first = uint32_t(mesh.vertices.size());
  for (Vec2 point : outline) mesh.AddVertex(point, color, FractionOfFrame(point, pictureRect));
  for (uint32_t i = 2; i < outline.size(); i++) mesh.AddTriangle(first, first + i - 1, first + i);
}

void AddRoundedRect(Mesh& mesh, const RoundedRect& box, int cornerSegments, Color32 color) {
  AddPolygon(mesh, OutlineOf(box.WithFittedRadii(), cornerSegments), color, box.rect);
}

void AddCircle(Mesh& mesh, Vec2 centre, float radius, int segments, Color32 color) {
  AddPolygon(mesh, CirclePoints(centre, radius, segments), color,
             {centre.x - radius, centre.y - radius, 2 * radius, 2 * radius});
}

std::vector<Vec2> OffsetOutline(std::span<const Vec2> outline, float distance) {
  const size_t count = outline.size();
  // A sharp corner has several points at the same position, so skip to the next one that is somewhere else.
  auto neighbour = [&](size_t i, size_t step) {
    size_t other = i;
    for (size_t tries = 0; tries < count && Distance(outline[other], outline[i]) < 0.01f; tries++) {
      other = (other + step) % count;
    }
    return outline[other];
  };

  std::vector<Vec2> moved(outline.begin(), outline.end());
  for (size_t i = 0; i < count; i++) {
    const Vec2 before = neighbour(i, count - 1);  // almost a whole round, so one step back
    const Vec2 after = neighbour(i, 1);
    const Vec2 in = (outline[i] - before).Normalised();
    const Vec2 out = (after - outline[i]).Normalised();
    moved[i] += CornerOffset(in, out, distance);
  }
  return moved;
}

void AddRing(Mesh& mesh, std::span<const Vec2> outer, std::span<const Vec2> inner, Color32 color) {
  const uint32_t count = uint32_t(std::min(outer.size(), inner.size()));
  const uint32_t first = uint32_t(mesh.vertices.size());
  for (uint32_t i = 0; i < count; i++) {
    mesh.AddVertex(outer[i], color);
    mesh.AddVertex(inner[i], color);
  }
  for (uint32_t i = 0; i < count; i++) {
    const uint32_t here = first + 2 * i;
    const uint32_t next = first + 2 * ((i + 1) % count);
    mesh.AddTriangle(here, next, next + 1);
    mesh.AddTriangle(here, next + 1, here + 1);
  }
}

void AddRoundedRectRing(Mesh& mesh, const RoundedRect& box, float thickness, int cornerSegments, Color32 color) {
  const RoundedRect outer = box.WithFittedRadii();
  const float maxThickness = std::min(outer.rect.width, outer.rect.height) / 2;
  if (thickness <= 0 || maxThickness <= 0) return;
  const bool hasHole = thickness < maxThickness;
  if (!hasHole) return AddRoundedRect(mesh, outer, cornerSegments, color);
  const RoundedRect inner = outer.Grown(-thickness);
  AddRing(mesh, OutlineOf(outer, cornerSegments), OutlineOf(inner, cornerSegments), color);
}
