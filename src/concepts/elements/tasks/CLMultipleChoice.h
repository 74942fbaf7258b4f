// Two to six options, each marked as soon as it is tapped.
#pragma once

#include "concepts/scrolling/Layout.h"

class CFMultipleChoice : public Frame, public HandlesPointerClick {
 public:
  Ref<Graphic> border;
  Ref<SceneObject> correctIcon, incorrectIcon;
  Edges pressedOffsets, pressedFillOffsets;
  bool answered = false;

  // Waits for the click, because a press may be the start of scrolling.
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(border, correctIcon, incorrectIcon, pressedOffsets, pressedFillOffsets)
};

class CLMultipleChoice : public Layout {
 public:
  Ref<SceneObject> upperRow, lowerRow;  // each has room for three options
  std::vector<Ref<CFMultipleChoice>> options;

  void SetUpFrames() override;
  void SetUpProperties() override;
  bool Ungraded() const override { return false; }
  void OnOptionTapped(bool isCorrect);

  FIELDS(upperRow, lowerRow)

 private:
  int OptionCount() const { return Type().back() - '0'; }  // the type ends with it, as in "multipleChoice4"
};
