#include "ui/forms/FormToggles.h"

#include "localisation/Terms.h"
#include "ui/fields/PasswordField.h"

COMPONENT(TogglePasswordVisibility)
COMPONENT(ToggleButton)
COMPONENT(ToggleSceneObject)

void TogglePasswordVisibility::ToggleVisibility() {
  const bool shows = !showHideLine->ActiveSelf();
  showHideLine->SetActive(shows);
  passwordField->SetShowsPassword(shows);
  // A PasswordField hides the eye while it's edited, so the eye couldn't be pressed again.
  const bool hidesEyeWhileEditing = bool(passwordField->object->Get<PasswordField>());
  if (!hidesEyeWhileEditing) passwordField->BeginEditing();
}

void TogglePasswordVisibility::ResetVisibility() {
  if (showHideLine->ActiveSelf()) ToggleVisibility();
}

void ToggleButton::ToggleText() {
  if (toggleLabel) toggleLabel->SetText(toggleButton->IsOn() ? Terms::labelOn() : Terms::labelOff());
}

void ToggleButton::ToggleImage() {
  if (toggleOnImage) toggleOnImage->SetActive(toggleButton->IsOn());
  if (toggleOffImage) toggleOffImage->SetActive(!toggleButton->IsOn());
}

void ToggleButton::ToggleColor() {
  const std::optional<Color> color = toggleButton->IsOn() ? toggleOnColor : toggleOffColor;
  if (color) toggleButton->object->Get<Graphic>()->SetColor(*color);
}
