#include "ui/adultcheck/DigitBoxes.h"

#include "ui/dialogs/CoversScreen.h"

COMPONENT(DigitBoxes)

void DigitBoxes::TakeDigits(int count) {
  customInput->inputField->SetLimit(count);
  customInput->inputField->SetCheck(this, [](const std::string&, int, char32_t typed) -> char32_t {
    return typed >= '0' && typed <= '9' ? typed : 0;
  });
  customInput->keyboardType = TouchScreenKeyboard::Layout::NumberPad;
}

void DigitBoxes::LateUpdate() {
  if (!TouchScreenKeyboard::isSupported && !CoversScreen::Covers(*object)) BeginTyping();
  isTyping = customInput->inputField->IsEditing();
}

void DigitBoxes::ToggleInput() {
  if (wasTypingAtPress) customInput->inputField->EndEditing();
  else BeginTyping();
}
