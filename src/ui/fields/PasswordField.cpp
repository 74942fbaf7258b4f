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
  if (!TouchScreenKeyboard::isOnChromebook) touchScreenKeyboard = TouchScreenKeyboard::Open();
  // Wait until the tap has been handled, because it also moves the caret.
  After(0, this, [this] { SetCaret(Chars::Length(GetText())); });

  for (const Ref<SceneObject>& background : {completeFill, errorFill, fill}) background->SetAsFirstSibling();
  showHideButton->SetActive(false);
}

void PasswordField::OnDeselected() {
  isSelected = false;
  showHideButton->SetActive(true);
  const bool wasDonePressed = touchScreenKeyboard && touchScreenKeyboard->IsDone();
  const bool wasEntered = FormFields::WasReturnPressed() || wasDonePressed;
  if (wasEntered && !GetText().empty()) FormFields::Press(buttonToClickOnEnter);
}

// --- Checking and showing the password

void PasswordField::Evaluate() {
  if (!formValidation || GetText().empty()) return;
  const bool isUntouched = GetText().find("***") != std::string::npos;  // the asterisks stand for an unknown password
  const bool isValid = formValidation->PasswordValidation(Ref<TextField>(this)).validated;
  if (isValid) CompleteState();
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
  const bool isError = state == State::Error;
  const bool isComplete = state == State::Complete;
  const bool isSaved = state == State::Saved;
  const bool isGood = isComplete || isSaved;

  std::optional<Color> color = inactiveColor;
  if (isError) color = errorColor;
  if (isGood) color = savedColor;
  if (color) {
    SetNormalColor(color);
    SetHoverColor(color);
    SetPressedColor(color);
    SetDisabledColor(color);
    SetEditingColor(color);
  }

  fill->SetActive(true);
  errorFill->SetActive(isError);
  errorText->object->SetActive(isError);
  if (errorIcon) errorIcon->SetActive(isError);
  completeFill->SetActive(isGood);
  completeIcon->SetActive(isGood);
  completeText->object->SetActive(isComplete);
  savedText->object->SetActive(isSaved);
  savedIcon->SetActive(false);  // never needed, because completeIcon also stands for "saved"

  constexpr float eyeAtEdge = 222, eyeBesideIcon = 152;  // positions in the layout's "right" part
  const float eyeX = state == State::Normal ? eyeAtEdge : eyeBesideIcon;
  showHideButton->SetLocalPosition({eyeX, showHideButton->LocalPosition().y});
}
