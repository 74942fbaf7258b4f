// Small components for forms, connected in layout files.
#pragma once

#include <optional>

#include "engine/text/Text.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/Toggle.h"

// The eye next to a password: <button component="TogglePasswordVisibility" click="ToggleVisibility"/>
class TogglePasswordVisibility : public Component {
 public:
  Ref<TextField> passwordField;
  Ref<SceneObject> showHideLine;  // visible while the text can be read

  void ToggleVisibility();
  void ResetVisibility();  // masks the text

  FIELDS(passwordField, showHideLine)
  ACTIONS(ToggleVisibility, ResetVisibility)
};

// Adds a label, images or colours to a toggle: <toggle component="ToggleButton" change="ToggleText; ToggleColor"/>
class ToggleButton : public Component {
 public:
  Ref<Toggle> toggleButton;
  OptionalRef<Text> toggleLabel;  // "On" or "Off"
  OptionalRef<SceneObject> toggleOnImage, toggleOffImage;
  std::optional<Color> toggleOnColor, toggleOffColor;  // if not set, the colour doesn't change

  void ToggleText();
  void ToggleImage();
  void ToggleColor();

  FIELDS(toggleButton, toggleLabel, toggleOnImage, toggleOffImage, toggleOnColor, toggleOffColor)
  ACTIONS(ToggleText, ToggleImage, ToggleColor)
};

class ToggleSceneObject : public Component {
 public:
  Ref<SceneObject> objectToToggle;
  void ToggleVisibility() { objectToToggle->SetActive(!objectToToggle->ActiveSelf()); }
  FIELDS(objectToToggle)
  ACTIONS(ToggleVisibility)
};
