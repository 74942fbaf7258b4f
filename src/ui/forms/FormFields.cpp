#include "ui/forms/FormFields.h"

bool FormFields::IsReturnDown() { return Input::IsKeyDown(Key::Return) || Input::IsKeyDown(Key::KeypadEnter); }

void FormFields::Press(const Ref<Button>& button) {
  if (button && button->TakesPresses()) button->Press();
}

void FormFields::ReportTo(const Ref<SlideInputField>& slider, const TextField& field, SceneObject& object) {
  if (!slider) return;
  if (field.IsEditing()) {
    slider->inputFieldActive = true;
    slider->activeInputField = &object;
  } else if (slider->activeInputField == &object) {
    slider->inputFieldActive = false;
    slider->activeInputField = nullptr;
  }
}
