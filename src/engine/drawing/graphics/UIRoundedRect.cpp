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
  const Vec2 size = LocalRect().Size();
  return std::min(size.x, size.y) * 0.5f - 0.001f;
}

float UIRoundedRect::Thickness() const {
  const float thickness = ring > 0 ? ring : ThicknessMultiplier * GetMinCornerRadius();
  return std::max(thickness, 0.f);
}

// Limits the radius here, rather than in the setter, so that a shape that was small for a while gets its corners back.
CornerRadii UIRoundedRect::Radii() const {
  if (radii.size() == 4) return {radii[0], radii[1], radii[2], radii[3]};
  const float largestFitting = GetMinCornerRadius();
  const float fitting = std::max(std::min(radius, largestFitting), 0.001f);
  return {fitting, fitting, fitting, fitting};
}

// Returns the outline, counter-clockwise from the top right. Corners with a radius smaller than the inset are sharp.
std::vector<Vec2> UIRoundedRect::Corners(float inset) const {
  constexpr Vec2 directions[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  constexpr float minRadius = 0.001f;
  const Rect rect = LocalRect();
  const CornerRadii outerRadii = Radii();
  const int segments = std::max(CornerSegmentCount(std::ranges::max(outerRadii)), 1);

  std::vector<Vec2> outline;
  for (int corner = 0; corner < 4; ++corner) {
    const float centreDepth = std::max({outerRadii[corner], inset, minRadius});  // distance from both outer edges
    const float radius = std::max(centreDepth - inset, minRadius);
    const Vec2 centre = rect.Centre() + directions[corner] * (rect.Size() / 2 - Vec2(centreDepth, centreDepth));
    for (int i = 0; i <= segments; ++i) {
      const float quarterTurns = corner + float(i) / segments;
      const float angle = quarterTurns * std::numbers::pi_v<float> / 2;
      outline.push_back(centre + Vec2(std::cos(angle), std::sin(angle)) * radius);
    }
  }
  return outline;
}

void UIRoundedRect::AddVertexAt(Mesh& mesh, Vec2 point) const {
  const Rect rect = LocalRect();
  const Vec2 uv((point.x - rect.x) / rect.width, (point.y - rect.y) / rect.height);
  mesh.AddVertex(point, GetColor(), uv);
}

void UIRoundedRect::GenerateMesh(Mesh& mesh) const {
  std::vector<Vec2> rim = Corners(0);
  // Reduce a sharp corner to one point. Otherwise, the slivers between its points would draw some pixels twice.
  const auto repeated = std::ranges::unique(rim, [](Vec2 a, Vec2 b) { return Distance(a, b) < 0.01f; });
  rim.erase(repeated.begin(), repeated.end());

  // Vertex 0 is the centre, and the rim follows.
  AddVertexAt(mesh, LocalRect().Centre());
  for (Vec2 point : rim) AddVertexAt(mesh, point);
  const uint32_t count = uint32_t(rim.size());
  for (uint32_t vertex = 1; vertex < count; ++vertex) mesh.AddTriangle(0, vertex + 1, vertex);
  mesh.AddTriangle(0, 1, count);
}

void UIRoundedRect::GeneratePuncturedMesh(Mesh& mesh) const {
  const std::vector<Vec2> outer = Corners(0);
  const std::vector<Vec2> inner = Corners(Thickness());
  for (size_t i = 0; i < outer.size(); ++i) {
    const size_t next = (i + 1) % outer.size();
    const uint32_t first = uint32_t(mesh.vertices.size());
    for (Vec2 point : {inner[i], outer[i], inner[next], outer[next]}) AddVertexAt(mesh, point);
    mesh.AddTriangle(first, first + 3, first + 1);
    mesh.AddTriangle(first, first + 2, first + 3);
  }
}

void UIRoundedRect::PopulateMesh(Mesh& mesh) {
  if (GetMinCornerRadius() <= 0) return;
  if (FilledRoundedRect()) GenerateMesh(mesh);
  else GeneratePuncturedMesh(mesh);
}

std::optional<RoundedRect> UIRoundedRect::FilledRoundedRect() const {
  const bool hasHole = Thickness() > 0 && Thickness() < GetMinCornerRadius();
  if (hasHole) return {};
  const bool hasOwnRadii = radii.size() == 4;
  // For a single radius, don't use Radii, which returns a tiny one for sharp corners. An outline would make them round.
  return hasOwnRadii ? RoundedRect(LocalRect(), Radii()) : RoundedRect(LocalRect(), radius).WithFittedRadii();
}

std::vector<Vec2> UIRoundedRect::ConvexOutline() const {
  constexpr int cornerSegments = 12;
  return OutlineOf(FilledRoundedRect().value_or(RoundedRect(LocalRect(), Radii())), cornerSegments);
}
