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

// The edge is farthest from the centre at the corners, and nearest to it in the middle of each side.
float UIRegularPolygon::RadiusAt(float angle) const {
  const float cornerRadius = LocalRect().width / 2;
  const float sideAngle = fullTurn / Corners;
  const float middleRadius = cornerRadius * std::cos(sideAngle / 2);
  const float angleFromMiddle = std::fmod(angle, sideAngle) - sideAngle / 2;
  return middleRadius / std::cos(angleFromMiddle);
}

std::vector<Vec2> UIRegularPolygon::ConvexOutline() const {
  const float rotation = OffsetAngle / 360 * fullTurn;
  const float radius = LocalRect().width / 2;
  std::vector<Vec2> outline;
  for (int i = 0; i < Corners; ++i) {
    const Vec2 direction = UnitVectorAt(i * fullTurn / Corners + rotation);
    outline.push_back(LocalRect().Centre() + direction * radius);
  }
  return outline;
}

void UIRegularPolygon::DrawPoly(Mesh& mesh) {
  const float rotation = OffsetAngle / 360 * fullTurn;
  const Vec2 centre = LocalRect().Centre();
  const Vec2 uvCentre = {0.5f, 0.5f};
  mesh.AddVertex(centre, GetColor(), uvCentre);
  for (int i = 0; i <= Corners; ++i) {  // the last vertex is back at the first corner, unless only a slice is filled
    const float angle = std::min(i * fullTurn / Corners, Fill() * fullTurn);
    const Vec2 direction = UnitVectorAt(angle + rotation);
    mesh.AddVertex(centre + direction * RadiusAt(angle), GetColor(), direction * 0.5f + uvCentre);
  }
  for (uint32_t corner = 1; corner <= uint32_t(Corners); ++corner) mesh.AddTriangle(0, corner, corner + 1);
}

void UIRegularPolygon::DrawPuncturedPoly(Mesh& mesh) {
  const Vec2 centre = LocalRect().Centre();
  const Vec2 uvCentre = {0.5f, 0.5f};
  const float rotation = OffsetAngle / 360 * fullTurn;
  // `OffsetAngle` also makes a slice longer, unlike in DrawPoly. This doesn't show in the app, because layouts turn
  // slices of an outline with `angle` instead, and a whole outline can't get any longer.
  const float end = rotation + Fill() * fullTurn;
  const float innerFraction = 1 - Thickness;

  for (int i = 0; i <= Corners; ++i) {
    const float angle = std::min(i * fullTurn / Corners, end);
    const Vec2 outerEdge = UnitVectorAt(angle + rotation) * RadiusAt(angle);
    const Vec2 uvEdge = UnitVectorAt(angle) * 0.5f;
    mesh.AddVertex(centre + outerEdge, GetColor(), uvEdge + uvCentre);
    mesh.AddVertex(centre + outerEdge * innerFraction, GetColor(), uvEdge * innerFraction + uvCentre);
  }
  for (uint32_t i = 0; i < uint32_t(Corners); ++i) {
    const uint32_t outer = 2 * i;
    const uint32_t inner = outer + 1;
    mesh.AddTriangle(outer, inner, outer + 2);
    mesh.AddTriangle(inner, inner + 2, outer + 2);
  }
}
