// The row of boxes of both adult checks. An unseen field gets the digits; a tap on the row calls the keypad of the
// device or sends it away. Real keys always type there: nothing would show that they don't.
#pragma once

#include <string>

#include "engine/input/Pointer.h"
#include "ui/fields/CustomTextInputField.h"
#include "ui/forms/LeftForm.h"

class DigitBoxes : public Component, public HandlesPointerDown, public HandlesPointerClick, public TypesElsewhere {
 public:
  Ref<CustomTextInputField> customInput;

  void TakeDigits(int count);
  void BeginTyping() { customInput->inputField->BeginEditing(); }
  void TypeAgain();  // after a wrong code, which stays and can be mended

  Ref<SceneObject> FieldForTyping() const override { return customInput->inputField->object; }

  void Update() override;
  void LateUpdate() override;
  void OnPointerDown(const PointerEvent&) override { wasTypingAtPress = isTyping; }
  void OnPointerClick(const PointerEvent&) override { ToggleInput(); }

  FIELDS(customInput)

 private:
  // With the device's keypad, at the end of the last frame: a press ends the typing before anybody hears of it.
  bool isTyping = false;
  bool wasTypingAtPress = false;
  bool isRefused = false;  // the code, as it stands
  LeftForm left;

  void ToggleInput();
};
