#include "concepts/paged/elements/ACUILine.h"

#include "concepts/paged/elements/ConceptElement.h"
#include "ui/shapes/Bezier.h"

COMPONENT(ACUILine)
COMPONENT(ACUIBracket)

// `controlPoints` contains Bézier curves that are joined together: start, two handles, joint, two handles, …
static std::vector<Vec2> SampleCurves(const std::vector<Vec2>& controlPoints) {
  constexpr int steps = 20;
  std::vector<Vec2> points;
  for (size_t i = 0; i + 3 < controlPoints.size(); i += 3) {
    for (int step = 0; step <= steps; ++step) {
      const float fraction = float(step) / steps;
      points.push_back(Bezier::GetPoint(controlPoints[i], controlPoints[i + 1], controlPoints[i + 2],
                                        controlPoints[i + 3], fraction));
    }
  }
  return points;
}

static float AngleInDegrees(Vec2 direction) {
  return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}

static std::vector<Vec2> PointsOfLine(Vec2 end, float curveHeight, float curveIncline) {
  const bool isCurved = curveHeight >= 1;
  if (!isCurved) return {{}, end};
  auto bendAt = [&](float fraction) { return Vec2(end.x * fraction, std::floor(end.y * fraction + curveHeight)); };
  const float bendDistance = curveIncline / 100;  // as a fraction of the line's length
  const float fromMiddle = bendDistance / 2;
  return SampleCurves({{}, bendAt(0.5f - fromMiddle), bendAt(0.5f + fromMiddle), end});
}

void ACUILine::UpdateLine(float curveHeight, float curveIncline) {
  const std::vector<Vec2> points = PointsOfLine(end, curveHeight, curveIncline);
  PlaceArrow(*startArrow, points.front(), points[1]);
  PlaceArrow(*endArrow, points.back(), points[points.size() - 2]);
  line->SetPoints(points);
  PlaceTouchArea(Lerp(points[(points.size() - 1) / 2], points[points.size() / 2], 0.5f));
}

void ACUILine::PlaceArrow(SceneObject& arrow, Vec2 tip, Vec2 previousPoint) const {
  arrow.SetLocalPosition(tip);
  arrow.SetRotation(AngleInDegrees(tip - previousPoint));
  arrow.SetScale(thickness * 0.2f + 1.2f);
}

void ACUILine::PlaceTouchArea(Vec2 middle) {
  touchArea->SetLocalPosition(middle);
  touchArea->SetRotation(AngleInDegrees(end));
  touchArea->SetWidth(end.Length());
}

void ACUIBracket::Refresh() {
  const float w = object->Width();
  const float h = object->Height();
  const float bend = std::min(w * 0.1f, 40.f);   // width of the curves at both ends and next to the tip
  const float depth = std::min(h * 0.5f, 40.f);  // distance from the tip to the straight part
  // Four curves: from the left end to the middle, up to the tip, down again, and on to the right end.
  // clang-format off
  object->Get<Line>()->SetPoints(SampleCurves({
      {0, -h},                {0, -depth},                           {bend / 2, -depth},
      {w / 2 - bend, -depth}, {w / 2 - bend, -depth},                {w / 2 - 0.3f * bend, -0.8f * depth},
      {w / 2, 0},             {w / 2 + 0.3f * bend, -0.8f * depth},  {w / 2 + bend, -depth},
      {w / 2 + bend, -depth}, {w - bend / 2, -depth},                {w, -depth},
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
  const Vec2 toEnd = Vec2(x2, y2) - object->LocalPosition();
  const auto drawing = object->Get<ACUILine>();
  drawing->end = {snapped(toEnd.x), snapped(toEnd.y)};
  drawing->UpdateLine(curveHeight, curveIncline);
}

void ConceptElement::SetDotted(bool dotted) {
  object->Get<Line>()->SetKind(dotted ? LineKind::Dotted : LineKind::Solid);
}
void ConceptElement::SetStartArrow(bool shown) { object->Get<ACUILine>()->startArrow->SetActive(shown); }
void ConceptElement::SetEndArrow(bool shown) { object->Get<ACUILine>()->endArrow->SetActive(shown); }
