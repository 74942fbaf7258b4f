#include "ui/fields/CustomInputField.h"

#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"

COMPONENT(CustomInputField)

void CustomInputField::Start() {
  currentField->onSelect.Add(this, [this] { OnSelected(); });
  currentField->onSubmit.Add(this, [this](const std::string&) { UpdatePlaceholderText(); });
  currentField->onEnd.Add(this, [this](const std::string&) { UpdatePlaceholderText(); });
}

void CustomInputField::Update() {
  FormFields::UpdateActiveInputField(slideInputField, *currentField, *object);
  if (!attention.WasFocused()) return;
  const bool isTab = Input::WasKeyPressed(Key::Tab);
  const bool isBackwards = Input::IsShiftHeld();
  const bool goesBack = isTab && isBackwards;
  const bool goesOn = (isTab || FormFields::WasReturnPressed()) && !isBackwards;
  if (goesBack && previousField) previousField->BeginEditing();
  if (goesOn && nextField) nextField->BeginEditing();
}

void CustomInputField::OnSelected() {
  // The placeholder shows the last value, which can now be edited.
  const bool isSecret = currentField->Kind() == FieldKind::Password;
  if (populateWithPlaceholderText && !isSecret && currentField->Placeholder())
    currentField->SetText(currentField->Placeholder()->GetText());

  // Wait until the tap has been handled, because it also moves the caret.
  After(0, this, [this] { currentField->SetCaret(Chars::Length(currentField->GetText())); });

  fieldFill->SetAsFirstSibling();
  if (hasStates) NormalState();
  OpenDeviceKeyboard();
}

void CustomInputField::OpenDeviceKeyboard() {
  const bool isForPassword = object->name.find("Password") != std::string::npos;
  if (!IsChromebook() && !isForPassword) touchScreenKeyboard = TouchScreenKeyboard::Open();
}

void CustomInputField::OnEndEdit() {
  const bool isDone = touchScreenKeyboard && touchScreenKeyboard->IsDone();
  const bool goesOn = FormFields::WasReturnPressed() || isDone;
  if (goesOn && nextField) nextField->BeginEditing();

  // Only the main Return key presses the button, not the one on the keypad.
  const bool submitsForm = Input::WasKeyPressed(Key::Return) && !currentField->GetText().empty();
  if (submitsForm) FormFields::Press(buttonToClickOnEnter);
  UpdatePlaceholderText();
}

void CustomInputField::UpdatePlaceholderText() {
  const std::string& text = currentField->GetText();
  const bool isBlank = text.empty() || text == " ";
  const bool isSecret = currentField->Kind() == FieldKind::Password;
  if (!isBlank && !isSecret && currentField->Placeholder()) currentField->Placeholder()->SetText(text);
}

// --- Look

void CustomInputField::NormalState() { ShowState(inactiveColor, /*error=*/false, /*saved=*/false); }

void CustomInputField::ErrorState(const std::string& errorMessage) {
  errorText->SetText(errorMessage);
  ShowState(errorColor, /*error=*/true, /*saved=*/false);
}

void CustomInputField::SaveState() { ShowState(savedColor, /*error=*/false, /*saved=*/true); }

void CustomInputField::ShowState(std::optional<Color> color, bool error, bool saved) {
  if (color) {
    currentField->SetNormalColor(color);
    currentField->SetHoverColor(color);
    currentField->SetPressedColor(color);
    currentField->SetDisabledColor(color);
  }
  errorIcon->SetActive(error);
  errorText->object->SetActive(error);
  savedIcon->SetActive(saved);
  savedText->object->SetActive(saved);
}
