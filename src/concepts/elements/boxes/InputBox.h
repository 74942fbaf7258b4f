// The look of a number box or a drop-down list, including the tick or cross.
#pragma once

#include "engine/input/Pointer.h"
#include "engine/text/TextGraphic.h"

class InputBox : public Component, public HandlesPointerEnter, public HandlesPointerExit {
 public:
  enum class Look { Normal, Selected, Hover, Correct, Incorrect };

  Ref<Graphic> stroke, fill;
  Ref<TextGraphic> label;
  Ref<SceneObject> correctIcon, incorrectIcon;
  OptionalRef<Graphic> expandButtonFill;
  Color selectedFill;  // differs between number boxes and drop-down lists

  Look Shown() const { return shown; }
  void Show(Look look);

  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  FIELDS(stroke, fill, label, correctIcon, incorrectIcon, expandButtonFill, selectedFill)

 private:
  Look shown = Look::Normal;

  Color FillOf(Look look) const;
};
