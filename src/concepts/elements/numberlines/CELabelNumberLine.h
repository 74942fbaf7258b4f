// A number line with an arrow above it. The child drags the arrow, taps it and then a division, or uses the toolbox.
#pragma once

#include "concepts/elements/numberlines/CENumberLine.h"

class CELabelNumberLine : public CENumberLine, public HandlesPointerClick {
 public:
  Ref<Graphic> arrow;

  std::string Type() const override { return ConceptConstants::elementLabelNumberline; }
  bool ShowArrow() const { return record.showArrow || !IsStatic(); }
  bool ArrowSelected() const { return arrowSelected; }
  void MoveArrowOneSpace(bool moveRight);
  void UpdateMovementButtons();

  void SetUpProperties() override;
  void Reset() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event);
  void OnDrag(const PointerEvent& event);
  void OnEndDrag(const PointerEvent& event);

  FIELDS(arrow)
  ACTIONS(OnBeginDrag, OnDrag, OnEndDrag)

 private:
  bool arrowSelected = false;
  double lastTapTime = -1;  // when the arrow was last tapped
  float grabOffset = 0;     // x of the drag's start, relative to the arrow's centre

  float DefaultHeight() const override { return ShowArrow() ? 205 : 167.5f; }
  float HeightAboveLine() const override { return ShowArrow() ? 115 : 60; }
  void UpdateLabels() override;
  int Position() const { return DivisionAtCurrentValue().value_or(0); }
  void OnArrowPressed();
  void SetArrowSelected(bool on);
  void MoveArrow(int division);
};
