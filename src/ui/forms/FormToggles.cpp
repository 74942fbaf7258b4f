#include "ui/forms/FormToggles.h"

#include "localisation/Terms.h"
#include "ui/fields/PasswordField.h"

COMPONENT(TogglePasswordVisibility)
COMPONENT(ToggleButton)
COMPONENT(ToggleSceneObject)

void TogglePasswordVisibility::ToggleVisibility() {
  bool show = !showHideLine->ActiveSelf();
  showHideLine->SetActive(show);
  passwordField->SetShowsPassword(show);
  if (!passwordField->object->Get<PasswordField>()) passwordField->BeginEditing();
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
  std::optional<Color> color = toggleButton->IsOn() ? toggleOnColor : toggleOffColor;
  if (color) toggleButton->object->Get<Graphic>()->SetColor(*color);
}
