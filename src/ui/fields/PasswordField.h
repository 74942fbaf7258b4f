// The password field of the settings and of the access code: it looks normal, wrong, complete or saved, and an eye
// shows what was typed.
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
  Optional<Button> buttonToClickOnEnter;
  Optional<FormValidation> formValidation;
  Optional<TextField> nextField, previousField;
  Optional<SlideInputField> slideInputField;
  Ref<SceneObject> fill, errorFill, completeFill, completeIcon, savedIcon, showHideButton;
  Optional<SceneObject> showHideLine;  // shown: the text can be read
  Optional<SceneObject> errorIcon;
  Ref<Text> errorText, savedText, completeText;
  bool populateWithPlaceholderText = false;                    // only an on-screen keyboard looks at it
  std::optional<Color> errorColor, inactiveColor, savedColor;  // none: the colours stay
  bool isSelected = false;

  void NormalState();
  void ErrorState(const std::string& errorMessage = "");  // shows the text of the layout file
  void CompleteState();
  void SaveState();
  void Evaluate();  // by the rules for adults. An empty text or one with "***" is never wrong

  void ToggleVisibility();
  void ResetVisibility();  // masked
  void UpdatePasswordFieldLabel();

  void Start() override;
  void Update() override;
  void LateUpdate() override { attention.EndFrame(*this); }

  FIELDS(buttonToClickOnEnter, formValidation, nextField, previousField, slideInputField, fill, errorFill, completeFill,
         completeIcon, savedIcon, showHideButton, showHideLine, errorIcon, errorText, savedText, completeText,
         populateWithPlaceholderText, errorColor, inactiveColor, savedColor)
  ACTIONS(NormalState, ErrorState, CompleteState, SaveState, Evaluate, ToggleVisibility, ResetVisibility)

 private:
  enum class State { Normal, Error, Complete, Saved };
  FieldAttention attention;
  std::optional<TouchScreenKeyboard> touchScreenKeyboard;

  void ShowState(State state);
  void OnSelected();
  void OnDeselected();
};
