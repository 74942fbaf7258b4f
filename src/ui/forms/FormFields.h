// What all fields of forms have in common: moving on by keyboard, and staying above the keyboard of the device.
#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"
#include "ui/forms/SlideInputField.h"

// Tells which field was being edited when the frame began. Only that one reacts to a key: another may just have got the
// focus by the same press, and would hand it on to the end of the form.
class FieldAttention {
 public:
  bool IsHere() const { return wasBeingEdited; }
  void EndFrame(const TextField& field) { wasBeingEdited = field.IsEditing(); }

 private:
  bool wasBeingEdited = false;
};

namespace FormFields {

bool IsReturnDown();                    // also that of the number block
void Press(const Ref<Button>& button);  // by keyboard: only if a finger could press it, too
// In every frame.
void ReportTo(const Ref<SlideInputField>& slider, const TextField& field, SceneObject& object);

}  // namespace FormFields
