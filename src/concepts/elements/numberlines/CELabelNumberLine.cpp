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
  Tweens::StopTweensOf(*arrow->object);
  arrow->object->SetLocalPosition({DivisionToX(Position()), arrow->object->LocalPosition().y});
}

void CELabelNumberLine::Reset() { MoveArrow(StartingPosition()); }

void CELabelNumberLine::UpdateLabels() {
  for (int k = 1; k <= NumberOfSteps(); k++) {
    const bool isPointedAt = k == Position();
    const bool isReadable = !record.hideLabels || IsAlwaysLabelled(k) || (isPointedAt && hasJustCheckedAnswer);
    labelList[k - 1]->Show(isReadable, isPointedAt && isReadable, BrandColor::NumberLineOrange);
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
  const int goal = Position() + (moveRight ? 1 : -1);
  if (!markedCorrect && goal >= 0 && goal <= NumberOfSteps()) MoveArrow(goal);
}

void CELabelNumberLine::OnPointerDown(const PointerEvent& event) {
  Element::OnPointerDown(event);
  if (IsStatic() || Tweens::IsTweening(*arrow->object)) return;
  const int nearest = std::lround(XToDivision(axis->CanvasToLocal(event.position).x));
  if (event.hit == arrow->object) {
    // Ignores a quick second tap, but allows it to become a drag.
    const double sinceLast = Clock::Now() - std::exchange(lastTapTime, Clock::Now());
    if (sinceLast * 1000 > ConceptConstants::doubleClickDelay) SetArrowSelected(!arrowSelected);
  } else if (arrowSelected && nearest >= 1 && nearest <= NumberOfSteps()) MoveArrow(nearest);
}

void CELabelNumberLine::OnBeginDrag(const PointerEvent& event) {
  Tweens::StopTweensOf(*arrow->object);
  arrow->SetColor(BrandColor::NumberLineTranslucentArrow);
  grabOffset = axis->CanvasToLocal(event.pressPosition).x - arrow->object->LocalPosition().x;
}

void CELabelNumberLine::OnDrag(const PointerEvent& event) {
  const float x =
      std::clamp(axis->CanvasToLocal(event.position).x - grabOffset, DivisionToX(0), DivisionToX(NumberOfSteps() + 1));
  arrow->object->SetLocalPosition({std::nearbyint(x), arrow->object->LocalPosition().y});
}

// If the finger has only slipped a little, this counts as a tap on the arrow.
void CELabelNumberLine::OnEndDrag(const PointerEvent& event) {
  const int nearest = std::lround(XToDivision(arrow->object->LocalPosition().x));
  const bool staysSelected = arrowSelected && nearest == Position() && event.MayBeTap();
  MoveArrow(nearest > NumberOfSteps() ? Position() : std::max(nearest, 0));
  SetArrowSelected(staysSelected);
}
