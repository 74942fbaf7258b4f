#include "engine/drawing/graphics/UIRoundedRect.h"

#include <cmath>
#include <numbers>

#include "engine/objects/Layouts.h"

COMPONENT(UIRoundedRect)
ELEMENT(shape, "UIRoundedRect")

void UIRoundedRect::SetRadius(float value) {
  radius = value;
  MarkDirty();
}

void UIRoundedRect::SetRing(float thickness) {
  ring = thickness;
  MarkDirty();
}

float UIRoundedRect::GetMinCornerRadius() const {
  Vec2 size = LocalRect().Size();
  return std::min(size.x, size.y) * 0.5f - 0.001f;
}

// What the layout file gives in canvas units holds at every size.
void UIRoundedRect::FollowLayoutValues() {
  if (radii.size() == 4) {
    UseSeparateCornerRadii = true;
    std::copy(radii.begin(), radii.end(), CornerRadii.begin());
    radius = std::max(radius, 0.f);
  }
  if (radius >= 0) {
    CornerRadius = radius;
    float largest = std::max({radius, CornerRadii[0], CornerRadii[1], CornerRadii[2], CornerRadii[3]});
    CornerResolution = CornerDetail(std::min(largest, GetMinCornerRadius()));
  }
  if (ring > 0) {
    Puncture = true;
    ThicknessMultiplier = ring / GetMinCornerRadius();
  }
}

// Clamped for the mesh only: a shape that was small for a while gets its corners back.
std::array<float, 4> UIRoundedRect::FittedRadii() const {
  if (UseSeparateCornerRadii) return CornerRadii;
  float fitting = CornerRadius < 0.001f ? 0.001f : std::min(CornerRadius, GetMinCornerRadius());
  return {fitting, fitting, fitting, fitting};
}

std::vector<Vec2> UIRoundedRect::GenerateCornerVerts(Vec2 center, float radius, float startAngle,
                                                     int resolution) const {
  resolution = std::max(resolution, 1);
  std::vector<Vec2> points;
  for (int b = 0; b <= resolution; ++b) {
    float angle = (b * 90.f / resolution + startAngle) * std::numbers::pi_v<float> / 180;
    points.push_back(center + Vec2(std::cos(angle), std::sin(angle)) * radius);
  }
  return points;
}

std::vector<Vec2> UIRoundedRect::Corners(float inset) const {
  Rect box = LocalRect();
  Vec2 half = box.Size() / 2;
  const Vec2 directions[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  std::vector<Vec2> outline;
  std::array<float, 4> fitted = FittedRadii();
  for (int corner = 0; corner < 4; ++corner) {
    Vec2 center = box.Centre() + directions[corner] * (half - Vec2(fitted[corner], fitted[corner]));
    auto arc = GenerateCornerVerts(center, fitted[corner] - inset, corner * 90.f, CornerResolution);
    outline.insert(outline.end(), arc.begin(), arc.end());
  }
  return outline;
}

void UIRoundedRect::AddRim(Mesh& mesh, Vec2 point) const {
  Rect box = LocalRect();
  mesh.AddVertex(point, GetColor(), {(point.x - box.x) / box.width, (point.y - box.y) / box.height});
}

void UIRoundedRect::GenerateMesh(Mesh& mesh) {
  std::vector<Vec2> rim = Corners(0);
  uint32_t count = uint32_t(rim.size());
  AddRim(mesh, LocalRect().Centre());
  for (Vec2 point : rim) AddRim(mesh, point);
  for (uint32_t k = 0; k + 1 < count; ++k) mesh.AddTriangle(0, k + 2, k + 1);
  mesh.AddTriangle(0, 1, count);
}

void UIRoundedRect::GeneratePuncturedMesh(Mesh& mesh) {
  Thickness = ThicknessMultiplier * GetMinCornerRadius();
  std::vector<Vec2> outer = Corners(0), inner = Corners(Thickness);
  for (size_t i = 0; i < outer.size(); ++i) {
    size_t j = (i + 1) % outer.size();
    uint32_t k = uint32_t(mesh.vertices.size());
    for (Vec2 point : {inner[i], outer[i], inner[j], outer[j]}) AddRim(mesh, point);
    mesh.AddTriangle(k, k + 3, k + 1);
    mesh.AddTriangle(k, k + 2, k + 3);
  }
}

void UIRoundedRect::PopulateMesh(Mesh& mesh) {
  if (GetMinCornerRadius() <= 0) return;
  FollowLayoutValues();
  if (Puncture) GeneratePuncturedMesh(mesh);
  else GenerateMesh(mesh);
}

std::optional<RoundBox> UIRoundedRect::FilledBox() const {
  if (Puncture) return {};
  float wanted = radius >= 0 ? radius : CornerRadius;
  if (radii.size() == 4) return RoundBox(LocalRect(), {radii[0], radii[1], radii[2], radii[3]});
  return (UseSeparateCornerRadii ? RoundBox(LocalRect(), CornerRadii) : RoundBox(LocalRect(), wanted)).Fitted();
}

std::vector<Vec2> UIRoundedRect::ConvexOutline() const {
  auto box = FilledBox();
  return OutlineOf(box ? *box : RoundBox(LocalRect(), CornerRadius).Fitted(), 12);
}
