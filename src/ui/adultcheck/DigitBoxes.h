// The row of digit boxes in both adult checks. An invisible text field receives the digits. Tapping the row opens or
// closes the device's keypad. With a real keyboard, the field always has the focus, because the boxes can't show
// whether it does.
#pragma once

#include "engine/input/Pointer.h"
#include "ui/fields/CustomTextInputField.h"
#include "ui/forms/IdleTimer.h"

class DigitBoxes : public Component, public HandlesPointerDown, public HandlesPointerClick, public RedirectsTyping {
 public:
  Ref<CustomTextInputField> customInput;

  void LimitToDigits(int maxDigits);
  void BeginTyping() { customInput->inputField->BeginEditing(); }
  void BeginReplacingWrongCode();  // call this after a wrong code, which stays and can be corrected

  Ref<SceneObject> FieldForTyping() const override { return customInput->inputField->object; }

  void Update() override;
  void LateUpdate() override;
  void OnPointerDown(const PointerEvent&) override { wasTypingAtPress = isTyping; }
  void OnPointerClick(const PointerEvent&) override { ToggleInput(); }

  FIELDS(customInput)

 private:
  // True if the device's keypad was open at the end of the last frame. By the time of OnPointerDown, the press has
  // already closed it.
  bool isTyping = false;
  bool wasTypingAtPress = false;
  bool isRefused = false;  // the code in the boxes wasn't accepted
  IdleTimer idleTimer;

  void ClearAbandonedCode();
  void ReplaceWrongCode();
  void ToggleInput();
};
