// Shared by all form fields: moving between them by keyboard, and staying visible above the device's keyboard.
#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"
#include "ui/forms/SlideInputField.h"

// Remembers whether a field was being edited when the frame began. Only that field may react to a key, so that a single
// key press doesn't move the focus from field to field, right to the end of the form.
class FieldFocusTracker {
 public:
  bool WasFocused() const { return wasBeingEdited; }
  void RecordFocus(const TextField& field) { wasBeingEdited = field.IsEditing(); }

 private:
  bool wasBeingEdited = false;
};

namespace FormFields {

bool WasReturnPressed();  // on the main keys or the keypad
// Presses the button from the keyboard, unless it's disabled.
void Press(const Ref<Button>& button);
// Tells the form whether this field is being edited. Call this in every frame.
void UpdateActiveInputField(const Ref<SlideInputField>& slider, const TextField& field, SceneObject& object);

}  // namespace FormFields
