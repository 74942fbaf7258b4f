#include "ui/adultcheck/DigitBoxes.h"

#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(DigitBoxes)

void DigitBoxes::LimitToDigits(int maxDigits) {
  TextField& field = *customInput->inputField;
  field.SetMaxLength(maxDigits);
  field.SetCharacterFilter(this, [](const std::string&, int, char32_t typed) -> char32_t {
    const bool isDigit = typed >= '0' && typed <= '9';
    return isDigit ? typed : 0;
  });
  field.onChange.Add(this, [this](const std::string&) { isRefused = false; });
  customInput->keyboardType = TouchScreenKeyboard::Layout::NumberPad;
}

void DigitBoxes::BeginReplacingWrongCode() {
  isRefused = true;
  BeginTyping();
}

void DigitBoxes::Update() {
  ClearAbandonedCode();
  ReplaceWrongCode();
}

// Clears a code that somebody has typed and then left, perhaps because the network was down. If it stayed, a child
// could simply press Confirm.
void DigitBoxes::ClearAbandonedCode() {
  TextField& field = *customInput->inputField;
  const bool hasCode = !field.GetText().empty();
  const bool isAbandoned = idleTimer.HasExpired(hasCode);
  if (!isAbandoned) return;
  field.Select(0, int(field.GetText().size()));
  field.Backspace();
}

// After a wrong code, the boxes are full, so the field has ignored the digit that was typed. Starts a new code with it.
void DigitBoxes::ReplaceWrongCode() {
  TextField& field = *customInput->inputField;
  const std::string typed = Input::Typed();
  const bool hasDigit = typed.find_first_of("0123456789") != typed.npos;
  if (!isRefused || !field.IsEditing() || !hasDigit) return;
  field.Select(0, int(field.GetText().size()));
  field.Type(typed);
}

void DigitBoxes::LateUpdate() {
  const bool hasRealKeyboard = !TouchScreenKeyboard::IsSupported();
  if (hasRealKeyboard && !ModalBackdrop::Covers(*object)) BeginTyping();
  isTyping = customInput->inputField->IsEditing() && DeviceKeyboard::IsVisible();
}

void DigitBoxes::ToggleInput() {
  if (wasTypingAtPress) customInput->inputField->EndEditing();
  else BeginTyping();
}
