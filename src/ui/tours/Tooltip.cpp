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
  const Ref<Group> group = object->GetOrAdd<Group>();
  Tweens::StopTweensOf(*group);
  group->SetOpacity(0);  // until it has been laid out and is in place

  target = newTarget;
  arrowDirection = preferred;
  if (title) title->SetText(titleText);
  if (text) text->SetText(message);
  SetUpNextButton(showNextButton, onNext);
  LayoutNow(*object);
  if (target) PointAtTarget();

  if (fadeIn) {
    auto setOpacity = [group](float opacity) { group->SetOpacity(opacity); };
    Tweens::Number(*group, 0, 1, 0.5f, setOpacity).With(Ease::Linear);
  } else {
    group->SetOpacity(1);
  }
  isShowing = true;
}

void Tooltip::SetUpNextButton(bool isShown, Callback<> onNext) {
  if (!nextButton) return;
  nextButton->object->SetActive(isShown);
  nextButton->onClick.RemoveAllListeners();
  if (onNext) nextButton->onClick.Add(this, [onNext] { onNext.Call(); });
}

void Tooltip::PointAtTarget() {
  const Rect targetBox = target->CanvasBounds();
  arrowDirection = FindFittingDirection(targetBox, /*preferred=*/arrowDirection);
  object->SetPosition(PositionBeside(targetBox, arrowDirection));
  UpdateArrowPosition();
  ShiftTooltipBody();
}

// Tries the preferred side, the opposite side, above and below the target. If nothing fits, uses the opposite side.
Tooltip::ArrowDirection Tooltip::FindFittingDirection(const Rect& targetBox, ArrowDirection preferred) const {
  const ArrowDirection opposite = Opposite(preferred);
  for (ArrowDirection direction : {preferred, opposite, Down, Up}) {
    const bool fits = !LeavesScreen(PositionBeside(targetBox, direction), direction);
    if (fits) return direction;
  }
  return opposite;
}

// Returns the bubble's centre.
Vec2 Tooltip::PositionBeside(const Rect& box, ArrowDirection direction) const {
  const Vec2 half = object->Size() * object->CanvasScale() * 0.5f;
  const Vec2 middle = box.Centre();
  const float gap = (arrow->Height() + arrowPadding) * arrow->CanvasScale().y;
  switch (direction) {
    case Left: return {box.Right() + half.x + gap, middle.y};
    case Right: return {box.Left() - half.x - gap, middle.y};
    case Up: return {middle.x, box.Bottom() - half.y - gap};
    case Down: return {middle.x, box.Top() + half.y + gap};
  }
  return {};
}

bool Tooltip::LeavesScreen(Vec2 centre, ArrowDirection direction) const {
  const Vec2 half = object->Size() * object->CanvasScale() * 0.5f;
  switch (direction) {
    case Left: return centre.x + half.x > Stage::Size().x;
    case Right: return centre.x - half.x < 0;
    case Up: return centre.y - half.y < 0;
    case Down: return centre.y + half.y > Stage::Size().y;
  }
  return false;
}

void Tooltip::UpdateArrowPosition() {
  const Vec2 half = object->Size() * 0.5f;
  auto putArrow = [this](float rotation, Vec2 middleOfSide) {
    arrow->SetRotation(rotation);
    arrow->SetLocalPosition(middleOfSide);
  };
  switch (arrowDirection) {
    case Left: return putArrow(90, {-half.x, 0});
    case Right: return putArrow(270, {half.x, 0});
    case Up: return putArrow(0, {0, half.y});
    case Down: return putArrow(180, {0, -half.y});
  }
}

// Returns how far the range from low to high has to move to fit between 0 and the limit, with a margin.
static float ShiftIntoRange(float low, float high, float limit) {
  constexpr float margin = 24;
  if (high > limit - margin) return limit - margin - high;
  return std::max(margin - low, 0.0f);
}

// For an arrow on the left or right side of the body.
static void KeepArrowOffCorners(SceneObject& arrow, float bodyHeight) {
  const Vec2 position = arrow.LocalPosition();
  const float maxOffset = std::max(0.f, bodyHeight / 2 - cornerAndHalfArrow);
  arrow.SetLocalPosition({position.x, std::clamp(position.y, -maxOffset, maxOffset)});
}

// Returns how far the body has to move sideways, so that its arrow, which may not be in the middle, is at the target,
// and the body on the screen.
float Tooltip::HorizontalShift(const Rect& body) const {
  const float shiftToTarget = body.width * (0.5f - ArrowAnchoring());
  return shiftToTarget + ShiftIntoRange(body.Left() + shiftToTarget, body.Right() + shiftToTarget, Stage::Size().x);
}

// Moves the body along its target until it's on the screen. The arrow stays on the target, but never at the rounded
// corners of the body.
void Tooltip::ShiftTooltipBody() {
  const Rect body = object->CanvasBounds();
  const Vec2 arrowPosition = arrow->Position();
  Vec2 shift;
  if (IsHorizontal(arrowDirection)) shift.y = ShiftIntoRange(body.Bottom(), body.Top(), Stage::Size().y);
  else shift.x = HorizontalShift(body);
  object->SetPosition(object->Position() + shift);
  arrow->SetPosition(arrowPosition);  // back to the target, because it has moved along with the body

  if (IsHorizontal(arrowDirection)) KeepArrowOffCorners(*arrow, object->Height());
}
