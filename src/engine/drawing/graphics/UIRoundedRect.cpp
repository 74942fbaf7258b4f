#include "engine/drawing/graphics/UIRoundedRect.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/objects/Layouts.h"

COMPONENT(UIRoundedRect)
ELEMENT(shape, "UIRoundedRect")

void UIRoundedRect::SetRadius(float value) {
  radius = value;
  radii.clear();
  MarkDirty();
}

void UIRoundedRect::SetCornerRadii(const CornerRadii& values) {
  radii.assign(values.begin(), values.end());
  MarkDirty();
}

void UIRoundedRect::SetRingThickness(float thickness) {
  ring = thickness;
  ThicknessMultiplier = 0;
  MarkDirty();
}

void UIRoundedRect::SetRingThicknessFraction(float fraction) {
  ThicknessMultiplier = fraction;
  ring = 0;
  MarkDirty();
}

float UIRoundedRect::GetMinCornerRadius() const {
  Vec2 size = LocalRect().Size();
  return std::min(size.x, size.y) * 0.5f - 0.001f;
}

float UIRoundedRect::Thickness() const {
  return std::max(ring > 0 ? ring : ThicknessMultiplier * GetMinCornerRadius(), 0.f);
}

// Limits the radius here, rather than in the setter, so that a shape that was small for a while gets its corners back.
CornerRadii UIRoundedRect::Radii() const {
  if (radii.size() == 4) return {radii[0], radii[1], radii[2], radii[3]};
  float fitting = std::max(std::min(radius, GetMinCornerRadius()), 0.001f);
  return {fitting, fitting, fitting, fitting};
}

// Returns the outline, counter-clockwise from the top right. Corners with a radius smaller than the inset are sharp.
std::vector<Vec2> UIRoundedRect::Corners(float inset) const {
  const Vec2 directions[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  Rect box = LocalRect();
  CornerRadii outer = Radii();
  int segments = std::max(CornerSegmentCount(std::ranges::max(outer)), 1);
  std::vector<Vec2> outline;
  for (int corner = 0; corner < 4; ++corner) {
    float depth = std::max({outer[corner], inset, 0.001f}), arc = std::max(depth - inset, 0.001f);
    Vec2 centre = box.Centre() + directions[corner] * (box.Size() / 2 - Vec2(depth, depth));
    for (int i = 0; i <= segments; ++i) {
      float angle = (corner + float(i) / segments) * std::numbers::pi_v<float> / 2;
      outline.push_back(centre + Vec2(std::cos(angle), std::sin(angle)) * arc);
    }
  }
  return outline;
}

void UIRoundedRect::AddVertexAt(Mesh& mesh, Vec2 point) const {
  Rect box = LocalRect();
  mesh.AddVertex(point, GetColor(), {(point.x - box.x) / box.width, (point.y - box.y) / box.height});
}

void UIRoundedRect::GenerateMesh(Mesh& mesh) const {
  std::vector<Vec2> rim = Corners(0);
  // Reduce a sharp corner to one point. Otherwise, the slivers between its points would draw some pixels twice.
  const auto repeated = std::ranges::unique(rim, [](Vec2 a, Vec2 b) { return Distance(a, b) < 0.01f; });
  rim.erase(repeated.begin(), repeated.end());
  uint32_t count = uint32_t(rim.size());
  AddVertexAt(mesh, LocalRect().Centre());
  for (Vec2 point : rim) AddVertexAt(mesh, point);
  for (uint32_t k = 0; k + 1 < count; ++k) mesh.AddTriangle(0, k + 2, k + 1);
  mesh.AddTriangle(0, 1, count);
}

void UIRoundedRect::GeneratePuncturedMesh(Mesh& mesh) const {
  std::vector<Vec2> outer = Corners(0), inner = Corners(Thickness());
  for (size_t i = 0; i < outer.size(); ++i) {
    size_t j = (i + 1) % outer.size();
    uint32_t k = uint32_t(mesh.vertices.size());
    for (Vec2 point : {inner[i], outer[i], inner[j], outer[j]}) AddVertexAt(mesh, point);
    mesh.AddTriangle(k, k + 3, k + 1);
    mesh.AddTriangle(k, k + 2, k + 3);
  }
}

void UIRoundedRect::PopulateMesh(Mesh& mesh) {
  if (GetMinCornerRadius() <= 0) return;
  if (FilledRoundedRect()) GenerateMesh(mesh);
  else GeneratePuncturedMesh(mesh);
}

std::optional<RoundedRect> UIRoundedRect::FilledRoundedRect() const {
  bool hasHole = Thickness() > 0 && Thickness() < GetMinCornerRadius();
  if (hasHole) return {};
  return radii.size() == 4 ? RoundedRect(LocalRect(), Radii()) : RoundedRect(LocalRect(), radius).WithFittedRadii();
}

std::vector<Vec2> UIRoundedRect::ConvexOutline() const {
  return OutlineOf(FilledRoundedRect().value_or(RoundedRect(LocalRect(), Radii())), 12);
}
