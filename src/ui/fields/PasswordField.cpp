#include "ui/fields/PasswordField.h"

#include "engine/objects/Layouts.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"

COMPONENT(PasswordField)
ELEMENT(passwordField, "PasswordField", "UIRoundedRect")

void PasswordField::Start() {
  onSelect.Add(this, [this] { OnSelected(); });
  onDeselect.Add(this, [this] { OnDeselected(); });
  UpdatePasswordFieldLabel();
}

void PasswordField::Update() {
  FormFields::UpdateActiveInputField(slideInputField, *this, *object);
  if (!attention.WasFocused()) return;
  if (Input::WasKeyPressed(Key::Tab)) {
    const OptionalRef<TextField>& next = Input::IsShiftHeld() ? previousField : nextField;
    if (next) next->BeginEditing();
  }
  if (Input::WasKeyPressed(Key::Escape)) EndEditing();
}

void PasswordField::OnSelected() {
  isSelected = true;
  if (!TouchScreenKeyboard::isOnChromebook)
    touchScreenKeyboard = TouchScreenKeyboard::Open({.singleLine = true, .secure = !ShowsPassword()});
  // Wait until the tap has been handled, because it also moves the caret.
  After(0, this, [this] { SetCaret(Chars::Length(GetText())); });
  for (const Ref<SceneObject>& background : {completeFill, errorFill, fill}) background->SetAsFirstSibling();
  showHideButton->SetActive(false);
}

void PasswordField::OnDeselected() {
  isSelected = false;
  showHideButton->SetActive(true);
  bool isDone = touchScreenKeyboard && touchScreenKeyboard->IsDone();
  if (!GetText().empty() && (FormFields::WasReturnPressed() || isDone)) FormFields::Press(buttonToClickOnEnter);
}

// --- Checking and showing the password

void PasswordField::Evaluate() {
  if (!formValidation || GetText().empty()) return;
  bool isUntouched = GetText().find("***") != std::string::npos;  // the asterisks stand for an unknown password
  if (formValidation->PasswordValidation(Ref<TextField>(this)).validated) CompleteState();
  else if (!isUntouched) ErrorState();
}

void PasswordField::ToggleVisibility() {
  if (showHideLine) showHideLine->SetActive(!showHideLine->ActiveSelf());
  UpdatePasswordFieldLabel();
}

void PasswordField::ResetVisibility() {
  if (showHideLine && showHideLine->ActiveSelf()) ToggleVisibility();
}

void PasswordField::UpdatePasswordFieldLabel() { SetShowsPassword(showHideLine && showHideLine->ActiveSelf()); }

// --- Look

void PasswordField::NormalState() { ShowState(State::Normal); }
void PasswordField::ErrorState(const std::string&) { ShowState(State::Error); }
void PasswordField::CompleteState() { ShowState(State::Complete); }
void PasswordField::SaveState() { ShowState(State::Saved); }

void PasswordField::ShowState(State state) {
  bool error = state == State::Error, complete = state == State::Complete, saved = state == State::Saved;
  std::optional<Color> color = error ? errorColor : complete || saved ? savedColor : inactiveColor;
  if (color) {
    SetNormalColor(color);
    SetHoverColor(color);
    SetPressedColor(color);
    SetDisabledColor(color);
    SetEditingColor(color);
  }
  fill->SetActive(true);
  errorFill->SetActive(error);
  errorText->object->SetActive(error);
  if (errorIcon) errorIcon->SetActive(error);
  completeFill->SetActive(complete || saved);
  completeIcon->SetActive(complete || saved);
  completeText->object->SetActive(complete);
  savedText->object->SetActive(saved);
  if (!complete && !saved) savedIcon->SetActive(false);
  // Make room for the icon.
  float x = state == State::Normal ? 222 : 152;
  showHideButton->SetLocalPosition({x, showHideButton->LocalPosition().y});
}
