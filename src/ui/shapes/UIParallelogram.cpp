#include "ui/shapes/UIParallelogram.h"

COMPONENT(UIParallelogram)

void UIParallelogram::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  if (Puncture) GeneratePuncturedMesh(mesh);
  else GenerateMesh(mesh);
}

namespace {
// The order of the corners in Corners().
enum Corner { TopRight, TopLeft, BottomLeft, BottomRight };
}  // namespace

// Moves two opposite corners inwards, so that the shape stays inside its rectangle.
std::array<Vec2, 4> UIParallelogram::Corners() const {
  const Vec2 half = LocalRect().Size() / 2;
  const float shift = half.x * Skew;
  const bool leansRight = Skew > 0;
  std::array<Vec2, 4> corners = {half, Vec2(-half.x, half.y), -half, Vec2(half.x, -half.y)};
  corners[leansRight ? TopLeft : TopRight].x += shift;
  corners[leansRight ? BottomRight : BottomLeft].x -= shift;
  return corners;
}

std::vector<Vec2> UIParallelogram::ConvexOutline() const {
  std::vector<Vec2> outline;
  for (Vec2 corner : Corners()) outline.push_back(LocalRect().Centre() + corner);
  return outline;
}

void UIParallelogram::AddCorner(Mesh& mesh, Vec2 point) const {
  const Vec2 size = LocalRect().Size();
  const Vec2 uv = {point.x / size.x + 0.5f, point.y / size.y + 0.5f};
  mesh.AddVertex(LocalRect().Centre() + point, GetColor(), uv);
}

void UIParallelogram::GenerateMesh(Mesh& mesh) {
  for (Vec2 corner : Corners()) AddCorner(mesh, corner);
  mesh.AddTriangle(0, 1, 2);
  mesh.AddTriangle(2, 3, 0);
}

std::array<Vec2, 4> UIParallelogram::InnerCorners() const {
  std::array<Vec2, 4> inner = Corners();
  const Vec2 band = LocalRect().Size() / 2 * Thickness;
  const Vec2 inwards[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  for (int i = 0; i < 4; ++i) inner[i] += inwards[i] * band;

  const float slant = band.x * Skew;  // keeps the outline equally wide on the slanted sides
  const bool leansRight = Skew > 0;
  inner[leansRight ? TopRight : TopLeft].x -= slant;
  inner[leansRight ? BottomLeft : BottomRight].x += slant;
  return inner;
}

void UIParallelogram::GeneratePuncturedMesh(Mesh& mesh) {
  const std::array<Vec2, 4> outer = Corners();
  const std::array<Vec2, 4> inner = InnerCorners();
  for (int i = 0; i < 4; ++i) {
    AddCorner(mesh, inner[i]);
    AddCorner(mesh, outer[i]);
  }
  for (uint32_t side = 0; side < 4; ++side) {
    const uint32_t innerStart = 2 * side;
    const uint32_t outerStart = innerStart + 1;
    const uint32_t innerEnd = 2 * ((side + 1) % 4);
    const uint32_t outerEnd = innerEnd + 1;
    mesh.AddTriangle(innerStart, outerStart, outerEnd);
    mesh.AddTriangle(innerStart, outerEnd, innerEnd);
  }
}
