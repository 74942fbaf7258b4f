#include "ui/shapes/UIRegularPolygon.h"

#include <cmath>
#include <numbers>

COMPONENT(UIRegularPolygon)

static constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

static Vec2 UnitVectorAt(float angle) { return {std::cos(angle), std::sin(angle)}; }

void UIRegularPolygon::SetCornerCount(int n) {
  if (n <= 2) return;
  Corners = n;
  MarkDirty();
}

void UIRegularPolygon::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  if (Corners < 3) return;
  if (Puncture) DrawPuncturedPoly(mesh);
  else DrawPoly(mesh);
}

float UIRegularPolygon::RadiusAt(float angle) const {
  float side = fullTurn / Corners;
  return LocalRect().width / 2 * std::cos(side / 2) / std::cos(std::fmod(angle, side) - side / 2);
}

std::vector<Vec2> UIRegularPolygon::ConvexOutline() const {
  std::vector<Vec2> outline;
  for (int i = 0; i < Corners; ++i)
    outline.push_back(LocalRect().Centre() +
                      UnitVectorAt(i * fullTurn / Corners + OffsetAngle / 360 * fullTurn) * (LocalRect().width / 2));
  return outline;
}

void UIRegularPolygon::DrawPoly(Mesh& mesh) {
  float turned = OffsetAngle / 360 * fullTurn;
  Vec2 centre = LocalRect().Centre();
  mesh.AddVertex(centre, GetColor(), {0.5f, 0.5f});
  for (int i = 0; i <= Corners; ++i) {
    float angle = std::min(i * fullTurn / Corners, Fill() * fullTurn);
    Vec2 direction = UnitVectorAt(angle + turned);
    mesh.AddVertex(centre + direction * RadiusAt(angle), GetColor(), direction * 0.5f + Vec2(0.5f, 0.5f));
  }
  for (uint32_t k = 1; k <= uint32_t(Corners); ++k) mesh.AddTriangle(0, k, k + 1);
}

void UIRegularPolygon::DrawPuncturedPoly(Mesh& mesh) {
  Vec2 centre = LocalRect().Centre();
  float turned = OffsetAngle / 360 * fullTurn, end = turned + Fill() * fullTurn;
  for (int i = 0; i <= Corners; ++i) {
    float angle = std::min(i * fullTurn / Corners, end);
    Vec2 edge = UnitVectorAt(angle + turned) * RadiusAt(angle), texture = UnitVectorAt(angle) * 0.5f;
    mesh.AddVertex(centre + edge, GetColor(), texture + Vec2(0.5f, 0.5f));
    mesh.AddVertex(centre + edge * (1 - Thickness), GetColor(), texture * (1 - Thickness) + Vec2(0.5f, 0.5f));
  }
  for (uint32_t k = 0; k < uint32_t(2 * Corners); k += 2) {
    mesh.AddTriangle(k, k + 1, k + 2);
    mesh.AddTriangle(k + 1, k + 3, k + 2);
  }
}
