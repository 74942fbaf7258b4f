#include "concepts/elements/numberlines/CELabelNumberLine.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/TBButton.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Clock.h"

class TBLabelNumberLine : public ToolboxPanel {
 public:
  Ref<TBButton> moveLeftButton, moveRightButton;

  void Show(Element& element) override {
    line = element.object->Get<CELabelNumberLine>();
    line->UpdateMovementButtons();
  }
  void TriggerElementAction(bool moveRight) {
    if (line && line->Page().focusedElement == line.Get()) line->MoveArrowOneSpace(moveRight);
  }

  FIELDS(moveLeftButton, moveRightButton)
  ACTIONS(TriggerElementAction)

 private:
  Ref<CELabelNumberLine> line;
};

COMPONENT(TBLabelNumberLine)
COMPONENT(CELabelNumberLine)
ELEMENT_KIND("labelNumberLine", "concepts/CELabelNumberLine")
TOOLBOX_PANEL("labelNumberLine", "concepts/TBLabelNumberLine")

void CELabelNumberLine::SetUpProperties() {
  CENumberLine::SetUpProperties();
  SetLineAndStepColour(BrandColor::NumberLineOrange);
  arrow->object->SetActive(ShowArrow());
  Tweens::StopTweensOf(*arrow->object);  // the base class has called Reset, which moves the arrow slowly
  arrow->object->SetLocalPosition({DivisionToX(Position()), arrow->object->LocalPosition().y});
}

void CELabelNumberLine::Reset() { MoveArrow(StartingPosition()); }

void CELabelNumberLine::UpdateLabels() {
  for (int division = 1; division <= NumberOfSteps(); division++) {
    const bool isPointedAt = division == Position();
    const bool isReadable = !record.hideLabels || IsAlwaysLabelled(division) || (isPointedAt && hasJustCheckedAnswer);
    labelList[division - 1]->Show(isReadable, isPointedAt && isReadable, BrandColor::NumberLineOrange);
  }
}

void CELabelNumberLine::UpdateMovementButtons() {
  if (Page().focusedElement != this) return;
  Ref<TBLabelNumberLine> panel = Page().toolbox->Panel<TBLabelNumberLine>(Type());
  panel->moveLeftButton->SetInteractable(Position() > 0);
  panel->moveRightButton->SetInteractable(Position() < NumberOfSteps());
}

void CELabelNumberLine::SetArrowSelected(bool on) {
  arrowSelected = on;
  arrow->SetColor(on ? BrandColor::NumberLineTranslucentArrow : BrandColor::NumberLineWhite);
}

void CELabelNumberLine::MoveArrow(int division) {
  constexpr float animationTime = 0.2f;
  hasJustCheckedAnswer = false;
  currentValue = DivisionToValue(division);
  SetArrowSelected(false);

  Tweens::StopTweensOf(*arrow->object);
  Tweens::MoveLocalXTo(*arrow->object, DivisionToX(division), animationTime);
  UpdateMovementButtons();
  UpdateLabels();
}

void CELabelNumberLine::MoveArrowOneSpace(bool moveRight) {
  const int division = Position() + (moveRight ? 1 : -1);
  const bool isOnLine = division >= 0 && division <= NumberOfSteps();
  if (!markedCorrect && isOnLine) MoveArrow(division);
}

// A tap on the arrow selects it, and then a tap on a division moves it there.
void CELabelNumberLine::OnPointerDown(const PointerEvent& event) {
  Element::OnPointerDown(event);
  if (IsStatic() || Tweens::IsTweening(*arrow->object)) return;
  const bool isOnArrow = event.hit == arrow->object;
  if (isOnArrow) OnArrowPressed();
}

// Waits until the finger lifts, because it may be about to scroll the page.
void CELabelNumberLine::OnPointerClick(const PointerEvent& event) {
  if (event.hit == arrow->object || Tweens::IsTweening(*arrow->object)) return;
  const int nearest = std::lround(XToDivision(axis->CanvasToLocal(event.position).x));
  const bool hasLabel = nearest >= 1 && nearest <= NumberOfSteps();
  if (arrowSelected && hasLabel) MoveArrow(nearest);
}

// Ignores a quick second tap, but allows it to become a drag.
void CELabelNumberLine::OnArrowPressed() {
  const double milliseconds = (Clock::Now() - lastTapTime) * 1000;
  const bool isSecondTap = milliseconds <= ConceptConstants::doubleClickDelay;
  lastTapTime = Clock::Now();
  if (!isSecondTap) SetArrowSelected(!arrowSelected);
}

void CELabelNumberLine::OnBeginDrag(const PointerEvent& event) {
  Tweens::StopTweensOf(*arrow->object);
  arrow->SetColor(BrandColor::NumberLineTranslucentArrow);
  grabOffset = axis->CanvasToLocal(event.pressPosition).x - arrow->object->LocalPosition().x;
}

void CELabelNumberLine::OnDrag(const PointerEvent& event) {
  const float wantedX = axis->CanvasToLocal(event.position).x - grabOffset;
  const float x = std::clamp(wantedX, DivisionToX(0), DivisionToX(NumberOfSteps() + 1));
  arrow->object->SetLocalPosition({std::nearbyint(x), arrow->object->LocalPosition().y});
}

// If the finger has only slipped a little, this counts as a tap on the arrow.
void CELabelNumberLine::OnEndDrag(const PointerEvent& event) {
  const int nearest = std::lround(XToDivision(arrow->object->LocalPosition().x));
  const bool isOnRightEnd = nearest > NumberOfSteps();  // the arrow can't stay there, so it goes back
  const bool staysSelected = arrowSelected && nearest == Position() && event.MayBeTap();
  MoveArrow(isOnRightEnd ? Position() : std::max(nearest, 0));
  SetArrowSelected(staysSelected);
}
