// Small switches of forms, connected in layout files.
#pragma once

#include <optional>

#include "engine/text/Text.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/Toggle.h"

// The eye beside a password: <button component="TogglePasswordVisibility" click="ToggleVisibility"/>
class TogglePasswordVisibility : public Component {
 public:
  Ref<TextField> passwordField;
  Ref<SceneObject> showHideLine;  // shown: the text can be read

  void ToggleVisibility();
  void ResetVisibility();  // masked

  FIELDS(passwordField, showHideLine)
  ACTIONS(ToggleVisibility, ResetVisibility)
};

// What a toggle shows beside its own mark: <toggle component="ToggleButton" change="ToggleText; ToggleColor"/>
class ToggleButton : public Component {
 public:
  Ref<Toggle> toggleButton;
  Optional<Text> toggleLabel;  // "On" or "Off"
  Optional<SceneObject> toggleOnImage, toggleOffImage;
  std::optional<Color> toggleOnColor, toggleOffColor;  // none: the colour stays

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
