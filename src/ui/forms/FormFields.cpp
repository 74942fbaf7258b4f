#include "ui/forms/FormFields.h"

bool FormFields::WasReturnPressed() {
  return Input::WasKeyPressed(Key::Return) || Input::WasKeyPressed(Key::KeypadEnter);
}

void FormFields::Press(const Ref<Button>& button) {
  if (button && button->IsInteractable()) button->Press();
}

void FormFields::UpdateActiveInputField(const Ref<SlideInputField>& slider, const TextField& field,
                                        SceneObject& object) {
  if (!slider) return;
  if (field.IsEditing()) {
    slider->inputFieldActive = true;
    slider->activeInputField = &object;
  } else if (slider->activeInputField == &object) {
    slider->inputFieldActive = false;
    slider->activeInputField = nullptr;
  }
}
