#include "engine/drawing/graphics/Shapes.h"

namespace {

constexpr float shapesPi = std::numbers::pi_v<float>;

void AddArc(std::vector<Vec2>& points, Vec2 centre, float radius, float startAngle, float angle, int segments) {
  for (int i = 0; i <= segments; i++) {
    float a = startAngle + angle * i / segments;
    points.push_back(centre + Vec2(std::cos(a), std::sin(a)) * radius);
  }
}

Vec2 PlaceInFrame(Vec2 p, const Rect& frame) {
  if (frame.width <= 0 || frame.height <= 0) return {};
  return {(p.x - frame.x) / frame.width, (p.y - frame.y) / frame.height};
}

}  // namespace

RoundedRect RoundedRect::Grown(float margin) const {
  RoundedRect grown({rect.x - margin, rect.y - margin, rect.width + 2 * margin, rect.height + 2 * margin}, radii);
  for (float& radius : grown.radii)
    if (radius > 0) radius = std::max(0.f, radius + margin);
  return grown;
}

RoundedRect RoundedRect::WithFittedRadii() const {
  RoundedRect fitted = *this;
  float largest = std::max(0.f, std::min(rect.width, rect.height) / 2);
  for (float& radius : fitted.radii) radius = std::clamp(radius, 0.f, largest);
  return fitted;
}

int CornerSegments(float radius) {
  if (radius <= 0.2f) return 1;
  float step = 2 * std::acos(1 - 0.2f / radius);
  return std::clamp(int(std::ceil(shapesPi / 2 / step)), 1, 64);
}

std::vector<Vec2> OutlineOf(const RoundedRect& box, int cornerSegments) {
  const Rect& r = box.rect;
  const auto& [topRight, topLeft, bottomLeft, bottomRight] = box.radii;
  std::vector<Vec2> points;
  points.reserve(4 * size_t(cornerSegments + 1));
  AddArc(points, {r.Right() - topRight, r.Top() - topRight}, topRight, 0, shapesPi / 2, cornerSegments);
  AddArc(points, {r.x + topLeft, r.Top() - topLeft}, topLeft, shapesPi / 2, shapesPi / 2, cornerSegments);
  AddArc(points, {r.x + bottomLeft, r.y + bottomLeft}, bottomLeft, shapesPi, shapesPi / 2, cornerSegments);
  AddArc(points, {r.Right() - bottomRight, r.y + bottomRight}, bottomRight, shapesPi * 1.5f, shapesPi / 2,
         cornerSegments);
  return points;
}

std::vector<Vec2> CirclePoints(Vec2 centre, float radius, int segments) {
  std::vector<Vec2> points;
  AddArc(points, centre, radius, 0, 2 * shapesPi, std::max(segments, 3));
  points.pop_back();
  return points;
}

void AddRect(Mesh& mesh, Rect r, Color32 color, Rect uv) {
  uint32_t first = mesh.AddVertex({r.x, r.y}, color, {uv.x, uv.y});
  mesh.AddVertex({r.Right(), r.y}, color, {uv.Right(), uv.y});
  mesh.AddVertex({r.Right(), r.Top()}, color, {uv.Right(), uv.Top()});
  mesh.AddVertex({r.x, r.Top()}, color, {uv.x, uv.Top()});
  mesh.AddTriangle(first, first + 1, first + 2);
  mesh.AddTriangle(first, first + 2, first + 3);
}

void AddPolygon(Mesh& mesh, std::span<const Vec2> outline, Color32 color, Rect pictureRect) {
  if (outline.size() < 3) return;
  uint32_t first = uint32_t(mesh.vertices.size());
  for (Vec2 p : outline) mesh.AddVertex(p, color, PlaceInFrame(p, pictureRect));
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
  size_t count = outline.size();
  std::vector<Vec2> grown(outline.begin(), outline.end());
  // A sharp corner has several points at the same position, so skip to the next one that is somewhere else.
  auto neighbour = [&](size_t i, size_t step) {
    size_t n = i;
    for (size_t tries = 0; tries < count && Distance(outline[n], outline[i]) < 0.01f; tries++) n = (n + step) % count;
    return outline[n];
  };
  for (size_t i = 0; i < count; i++) {
    Vec2 in = (outline[i] - neighbour(i, count - 1)).Normalised(), out = (neighbour(i, 1) - outline[i]).Normalised();
    Vec2 sum = Vec2(in.y, -in.x) + Vec2(out.y, -out.x);
    grown[i] += sum * (distance / std::max(1 + Dot(in, out), 0.25f));
  }
  return grown;
}

void AddRing(Mesh& mesh, std::span<const Vec2> outer, std::span<const Vec2> inner, Color32 color) {
  uint32_t count = uint32_t(std::min(outer.size(), inner.size())), first = uint32_t(mesh.vertices.size());
  for (uint32_t i = 0; i < count; i++) {
    mesh.AddVertex(outer[i], color);
    mesh.AddVertex(inner[i], color);
  }
  for (uint32_t i = 0; i < count; i++) {
    uint32_t here = first + 2 * i, next = first + 2 * ((i + 1) % count);
    mesh.AddTriangle(here, next, next + 1);
    mesh.AddTriangle(here, next + 1, here + 1);
  }
}

void AddRoundedRectRing(Mesh& mesh, const RoundedRect& box, float thickness, int cornerSegments, Color32 color) {
  RoundedRect outer = box.WithFittedRadii();
  float widest = std::min(outer.rect.width, outer.rect.height) / 2;
  if (thickness <= 0 || widest <= 0) return;
  if (thickness >= widest) return AddRoundedRect(mesh, outer, cornerSegments, color);
  AddRing(mesh, OutlineOf(outer, cornerSegments), OutlineOf(outer.Grown(-thickness), cornerSegments), color);
}
