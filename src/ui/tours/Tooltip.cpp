#include "ui/tours/Tooltip.h"

#include <algorithm>

#include "engine/objects/Stage.h"
#include "engine/ui/Layout.h"

COMPONENT(Tooltip)

using enum Tooltip::ArrowDirection;

static constexpr float cornerAndHalfArrow = 60;

static bool IsHorizontal(Tooltip::ArrowDirection direction) { return direction == Left || direction == Right; }

static Tooltip::ArrowDirection Opposite(Tooltip::ArrowDirection direction) {
  switch (direction) {
    case Left: return Right;
    case Right: return Left;
    case Up: return Down;
    case Down: return Up;
  }
  return direction;
}

void Tooltip::ShowTooltip(const Ref<SceneObject>& newTarget, ArrowDirection preferred, const std::string& message,
                          const std::string& titleText, bool fadeIn, Callback<> onNext, bool showNextButton) {
  isShowing = false;
  object->SetActive(true);
  auto group = object->GetOrAdd<Group>();
  Tweens::StopTweensOf(*group);
  group->SetOpacity(0);

  target = newTarget;
  arrowDirection = preferred;
  if (title) title->SetText(titleText);
  if (text) text->SetText(message);
  if (nextButton) {
    nextButton->object->SetActive(showNextButton);
    nextButton->onClick.RemoveAllListeners();
    if (onNext) nextButton->onClick.Add(this, [=] { onNext.Call(); });
  }
  LayoutNow(*object);
  if (target) PointAtTarget();

  if (!fadeIn) group->SetOpacity(1);
  else Tweens::Number(*group, 0, 1, 0.5f, [group](float opacity) { group->SetOpacity(opacity); }).With(Ease::Linear);
  isShowing = true;
}

// Tries the preferred side, the opposite side, above and below the target. If nothing fits, uses the opposite side.
void Tooltip::PointAtTarget() {
  const Rect box = target->CanvasBounds();
  const ArrowDirection preferred = arrowDirection, other = Opposite(preferred);
  for (ArrowDirection direction : {preferred, other, Down, Up, other}) {
    arrowDirection = direction;
    if (!LeavesScreen(PositionBeside(box))) break;
  }
  object->SetPosition(PositionBeside(box));
  UpdateArrowPosition();
  ShiftTooltipBody();
}

// Returns the bubble's centre.
Vec2 Tooltip::PositionBeside(const Rect& box) const {
  const Vec2 half = object->Size() * object->WorldScale() * 0.5f;
  const Vec2 middle = box.Centre();
  const float gap = (arrow->Height() + arrowPadding) * arrow->WorldScale().y;
  switch (arrowDirection) {
    case Left: return {box.Right() + half.x + gap, middle.y};
    case Right: return {box.Left() - half.x - gap, middle.y};
    case Up: return {middle.x, box.Bottom() - half.y - gap};
    case Down: return {middle.x, box.Top() + half.y + gap};
  }
  return {};
}

bool Tooltip::LeavesScreen(Vec2 centre) const {
  const Vec2 half = object->Size() * object->WorldScale() * 0.5f;
  switch (arrowDirection) {
    case Left: return centre.x + half.x > Stage::Size().x;
    case Right: return centre.x - half.x < 0;
    case Up: return centre.y - half.y < 0;
    case Down: return centre.y + half.y > Stage::Size().y;
  }
  return false;
}

void Tooltip::UpdateArrowPosition() {
  const Vec2 half = object->Size() * 0.5f;
  switch (arrowDirection) {
    case Left: arrow->SetRotation(90), arrow->SetLocalPosition({-half.x, 0}); break;
    case Right: arrow->SetRotation(270), arrow->SetLocalPosition({half.x, 0}); break;
    case Up: arrow->SetRotation(0), arrow->SetLocalPosition({0, half.y}); break;
    case Down: arrow->SetRotation(180), arrow->SetLocalPosition({0, -half.y}); break;
  }
}

// Returns how far the range from low to high has to move to fit between 0 and the limit, with a margin.
static float ShiftIntoRange(float low, float high, float limit) {
  constexpr float margin = 24;
  if (high > limit - margin) return limit - margin - high;
  return std::max(margin - low, 0.0f);
}

// Moves the body along its target until it's on the screen. The arrow stays on the target, but never at the rounded
// corners of the body.
void Tooltip::ShiftTooltipBody() {
  const Rect body = object->CanvasBounds();
  const Vec2 screen = Stage::Size(), tip = arrow->Position();
  const float aside = body.width * (0.5f - ArrowAnchoring());
  Vec2 shift;
  if (IsHorizontal(arrowDirection)) shift.y = ShiftIntoRange(body.Bottom(), body.Top(), screen.y);
  else shift.x = aside + ShiftIntoRange(body.Left() + aside, body.Right() + aside, screen.x);
  object->SetPosition(object->Position() + shift);
  arrow->SetPosition(tip);
  if (!IsHorizontal(arrowDirection)) return;
  const Vec2 place = arrow->LocalPosition();
  const float reach = std::max(0.f, object->Height() / 2 - cornerAndHalfArrow);
  arrow->SetLocalPosition({place.x, std::clamp(place.y, -reach, reach)});
}
