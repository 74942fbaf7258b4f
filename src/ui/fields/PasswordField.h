// The password field for the settings and the access code. It can look normal, wrong, complete or saved, and an eye
// button shows what was typed.
//
//   <use template="ui/PasswordField" name="password" formValidation="forms" end="Evaluate"/>
#pragma once

#include <optional>
#include <string>

#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/forms/FormFields.h"
#include "ui/forms/FormValidation.h"
#include "ui/forms/TouchScreenKeyboard.h"

class PasswordField : public TextField {
 public:
  OptionalRef<Button> buttonToClickOnEnter;
  OptionalRef<FormValidation> formValidation;
  OptionalRef<TextField> nextField, previousField;
  OptionalRef<SlideInputField> slideInputField;
  Ref<SceneObject> fill, errorFill, completeFill, completeIcon, savedIcon, showHideButton;
  OptionalRef<SceneObject> showHideLine;  // visible while the text can be read
  OptionalRef<SceneObject> errorIcon;
  Ref<Text> errorText, savedText, completeText;
  bool populateWithPlaceholderText = false;                    // only used by the access code's on-screen keyboard
  std::optional<Color> errorColor, inactiveColor, savedColor;  // if not set, the colour doesn't change
  bool isSelected = false;

  void NormalState();
  void ErrorState(const std::string& errorMessage = "");  // always shows the layout file's message
  void CompleteState();
  void SaveState();
  void Evaluate();  // uses the rules for adults; an empty password or one with "***" is never shown as wrong

  void ToggleVisibility();
  void ResetVisibility();  // masks the text
  void UpdatePasswordFieldLabel();

  void Start() override;
  void Update() override;
  void LateUpdate() override { attention.RecordFocus(*this); }

  FIELDS(buttonToClickOnEnter, formValidation, nextField, previousField, slideInputField, fill, errorFill, completeFill,
         completeIcon, savedIcon, showHideButton, showHideLine, errorIcon, errorText, savedText, completeText,
         populateWithPlaceholderText, errorColor, inactiveColor, savedColor)
  ACTIONS(NormalState, ErrorState, CompleteState, SaveState, Evaluate, ToggleVisibility, ResetVisibility)

 private:
  enum class State { Normal, Error, Complete, Saved };
  FieldFocusTracker attention;
  std::optional<TouchScreenKeyboard> touchScreenKeyboard;

  void ShowState(State state);
  void OnSelected();
  void OnDeselected();
};
