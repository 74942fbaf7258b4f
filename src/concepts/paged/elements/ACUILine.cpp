#include "concepts/paged/elements/ACUILine.h"

#include "concepts/paged/elements/ConceptElement.h"
#include "ui/shapes/Bezier.h"

COMPONENT(ACUILine)
COMPONENT(ACUIBracket)

// `controlPoints` contains Bézier curves that are joined together: start, two handles, joint, two handles, …
static std::vector<Vec2> SampleCurves(const std::vector<Vec2>& controlPoints) {
  constexpr int steps = 20;
  std::vector<Vec2> points;
  for (size_t i = 0; i + 3 < controlPoints.size(); i += 3)
    for (int step = 0; step <= steps; ++step)
      points.push_back(Bezier::GetPoint(controlPoints[i], controlPoints[i + 1], controlPoints[i + 2],
                                        controlPoints[i + 3], float(step) / steps));
  return points;
}

static float AngleInDegrees(Vec2 direction) {
  return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}

void ACUILine::UpdateLine(float curveHeight, float offset) {
  auto bend = [&](float part) { return Vec2(end.x * part, std::floor(end.y * part + curveHeight)); };
  const std::vector<Vec2> points = curveHeight < 1
                                       ? std::vector<Vec2>{{}, end}
                                       : SampleCurves({{}, bend(0.5f - offset / 200), bend(0.5f + offset / 200), end});
  auto placeHead = [&](SceneObject& head, Vec2 tip, Vec2 before) {
    head.SetLocalPosition(tip);
    head.SetRotation(AngleInDegrees(tip - before));
    head.SetScale(thickness * 0.2f + 1.2f);
  };
  placeHead(*startArrow, points.front(), points[1]);
  placeHead(*endArrow, points.back(), points[points.size() - 2]);
  line->SetPoints(points);

  touchArea->SetLocalPosition(Lerp(points[(points.size() - 1) / 2], points[points.size() / 2], 0.5f));
  touchArea->SetRotation(AngleInDegrees(end));
  touchArea->SetWidth(end.Length());
}

void ACUIBracket::Refresh() {
  const float w = object->Width(), h = object->Height();
  const float m = std::min(w * 0.1f, 40.f), b = std::min(h * 0.5f, 40.f);
  // clang-format off
  object->Get<Line>()->SetPoints(SampleCurves({
      {0, -h},         {0, -b},                       {m / 2, -b},
      {w / 2 - m, -b}, {w / 2 - m, -b},               {w / 2 - 0.3f * m, -0.8f * b},
      {w / 2, 0},      {w / 2 + 0.3f * m, -0.8f * b}, {w / 2 + m, -b},
      {w / 2 + m, -b}, {w - m / 2, -b},               {w, -b},
      {w, -h}}));
  // clang-format on
}

// --- The element

void ConceptElement::SetX2Position(float x) {
  x2 = std::nearbyint(x);
  PlaceLineEnd();
}

void ConceptElement::SetY2Position(float y) {
  y2 = std::nearbyint(y);
  PlaceLineEnd();
}

// Straightens lines that are nearly vertical or horizontal.
void ConceptElement::PlaceLineEnd() {
  auto snapped = [](float distance) { return std::abs(distance) < 3 ? 0 : std::nearbyint(distance); };
  const Vec2 way = Vec2(x2, y2) - object->LocalPosition();
  const auto drawing = object->Get<ACUILine>();
  drawing->end = {snapped(way.x), snapped(way.y)};
  drawing->UpdateLine(curveHeight, curveIncline);
}

void ConceptElement::SetDotted(bool dotted) {
  object->Get<Line>()->SetKind(dotted ? LineKind::Dotted : LineKind::Solid);
}
void ConceptElement::SetStartArrow(bool shown) { object->Get<ACUILine>()->startArrow->SetActive(shown); }
void ConceptElement::SetEndArrow(bool shown) { object->Get<ACUILine>()->endArrow->SetActive(shown); }
