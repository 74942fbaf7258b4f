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
  bool tab = Input::WasKeyPressed(Key::Tab), backwards = Input::IsShiftHeld();
  if (backwards && tab && previousField) previousField->BeginEditing();
  if (!backwards && (tab || FormFields::WasReturnPressed()) && nextField) nextField->BeginEditing();
}

void CustomInputField::OnSelected() {
  bool isSecret = currentField->Kind() == FieldKind::Password;
  if (populateWithPlaceholderText && !isSecret && currentField->Placeholder())
    currentField->SetText(currentField->Placeholder()->GetText());
  // Wait until the tap has been handled, because it also moves the caret.
  After(0, this, [this] { currentField->SetCaret(Chars::Length(currentField->GetText())); });
  fieldFill->SetAsFirstSibling();
  if (hasStates) NormalState();
  if (!IsChromebook() && object->name.find("Password") == std::string::npos)
    touchScreenKeyboard = TouchScreenKeyboard::Open({});
}

void CustomInputField::OnEndEdit() {
  bool isDone = touchScreenKeyboard && touchScreenKeyboard->IsDone();
  if (nextField && (FormFields::WasReturnPressed() || isDone)) nextField->BeginEditing();
  if (!currentField->GetText().empty() && Input::WasKeyPressed(Key::Return)) FormFields::Press(buttonToClickOnEnter);
  UpdatePlaceholderText();
}

void CustomInputField::UpdatePlaceholderText() {
  const std::string& text = currentField->GetText();
  bool isSecret = currentField->Kind() == FieldKind::Password;
  if (!text.empty() && text != " " && !isSecret && currentField->Placeholder())
    currentField->Placeholder()->SetText(text);
}

// --- Look

void CustomInputField::NormalState() { ShowState(inactiveColor, false, false); }

void CustomInputField::ErrorState(const std::string& errorMessage) {
  errorText->SetText(errorMessage);
  ShowState(errorColor, true, false);
}

void CustomInputField::SaveState() { ShowState(savedColor, false, true); }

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
