#include "ui/adultcheck/DigitBoxes.h"

#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(DigitBoxes)

void DigitBoxes::LimitToDigits(int maxDigits) {
  customInput->inputField->SetMaxLength(maxDigits);
  customInput->inputField->SetCharacterFilter(this, [](const std::string&, int, char32_t typed) -> char32_t {
    return typed >= '0' && typed <= '9' ? typed : 0;
  });
  customInput->inputField->onChange.Add(this, [this](const std::string&) { isRefused = false; });
  customInput->keyboardType = TouchScreenKeyboard::Layout::NumberPad;
}

void DigitBoxes::BeginReplacingWrongCode() {
  isRefused = true;
  BeginTyping();
}

void DigitBoxes::Update() {
  TextField& field = *customInput->inputField;
  // Clear a code that somebody has typed and then left, perhaps because the network was down. If it stayed, a child
  // could simply press Confirm.
  if (idleTimer.HasExpired(!field.GetText().empty())) {
    field.Select(0, int(field.GetText().size()));
    field.Backspace();
  }
  // After a wrong code, the boxes are full, so the field has ignored this digit. Start a new code with it.
  const std::string typed = Input::Typed();
  if (!isRefused || !field.IsEditing() || typed.find_first_of("0123456789") == typed.npos) return;
  field.Select(0, int(field.GetText().size()));
  field.Type(typed);
}

void DigitBoxes::LateUpdate() {
  if (!TouchScreenKeyboard::IsSupported() && !ModalBackdrop::Covers(*object)) BeginTyping();
  isTyping = customInput->inputField->IsEditing() && DeviceKeyboard::IsVisible();
}

void DigitBoxes::ToggleInput() {
  if (wasTypingAtPress) customInput->inputField->EndEditing();
  else BeginTyping();
}
