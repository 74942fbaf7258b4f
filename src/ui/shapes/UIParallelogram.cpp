#include "ui/shapes/UIParallelogram.h"

COMPONENT(UIParallelogram)

void UIParallelogram::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  if (Puncture) GeneratePuncturedMesh(mesh);
  else GenerateMesh(mesh);
}

// Moves two opposite corners inwards, so that the shape stays inside its rectangle.
std::array<Vec2, 4> UIParallelogram::Corners() const {
  Vec2 half = LocalRect().Size() / 2;
  float shift = half.x * Skew;
  std::array<Vec2, 4> corners = {half, Vec2(-half.x, half.y), -half, Vec2(half.x, -half.y)};
  corners[Skew > 0 ? 1 : 0].x += shift;
  corners[Skew > 0 ? 3 : 2].x -= shift;
  return corners;
}

std::vector<Vec2> UIParallelogram::ConvexOutline() const {
  std::vector<Vec2> outline;
  for (Vec2 corner : Corners()) outline.push_back(LocalRect().Centre() + corner);
  return outline;
}

void UIParallelogram::AddCorner(Mesh& mesh, Vec2 point) const {
  Vec2 size = LocalRect().Size();
  mesh.AddVertex(LocalRect().Centre() + point, GetColor(), {point.x / size.x + 0.5f, point.y / size.y + 0.5f});
}

void UIParallelogram::GenerateMesh(Mesh& mesh) {
  for (Vec2 corner : Corners()) AddCorner(mesh, corner);
  mesh.AddTriangle(0, 1, 2);
  mesh.AddTriangle(2, 3, 0);
}

void UIParallelogram::GeneratePuncturedMesh(Mesh& mesh) {
  std::array<Vec2, 4> outer = Corners(), inner = outer;
  Vec2 band = LocalRect().Size() / 2 * Thickness;
  const Vec2 inwards[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  for (int i = 0; i < 4; ++i) inner[i] += inwards[i] * band;
  float slant = band.x * Skew;  // keeps the outline equally wide on the slanted sides
  inner[Skew > 0 ? 0 : 1].x -= slant;
  inner[Skew > 0 ? 2 : 3].x += slant;

  for (int i = 0; i < 4; ++i) {
    AddCorner(mesh, inner[i]);
    AddCorner(mesh, outer[i]);
  }
  for (uint32_t k : {0, 2, 4}) {
    mesh.AddTriangle(k, k + 1, k + 3);
    mesh.AddTriangle(k, k + 3, k + 2);
  }
  mesh.AddTriangle(6, 7, 1);
  mesh.AddTriangle(6, 1, 0);
}
