// Makes a plain TextField part of a form: it looks normal, wrong or saved, Return and Tab lead to the next field, and
// the last entered value is offered again.
//
//   <use template="ui/CustomInputField" name="firstName" nextField="lastName"/>
//   firstName->ErrorState(response.message.value_or(""));
#pragma once

#include <optional>
#include <string>

#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/forms/FormFields.h"
#include "ui/forms/TouchScreenKeyboard.h"

class CustomInputField : public Component {
 public:
  Ref<TextField> currentField;
  Optional<TextField> nextField, previousField;
  Optional<Button> buttonToClickOnEnter;
  Ref<SceneObject> errorIcon, savedIcon, fieldFill;
  Ref<Text> errorText, savedText;
  bool hasStates = false;                                      // looks normal again when it is selected
  bool populateWithPlaceholderText = true;                     // when it is selected. Never with a password
  std::optional<Color> errorColor, inactiveColor, savedColor;  // none: the colours stay
  Optional<SlideInputField> slideInputField;
  std::optional<TouchScreenKeyboard> touchScreenKeyboard;

  void NormalState();
  void ErrorState(const std::string& errorMessage);
  void SaveState();
  // Bound to the end of editing. An on-screen keyboard calls it for its own Return key.
  void OnEndEdit();
  void UpdatePlaceholderText();  // to the text, unless that is empty or a single space
  static bool IsChromebook() { return TouchScreenKeyboard::isOnChromebook; }

  void Start() override;
  void Update() override;
  void LateUpdate() override { attention.EndFrame(*currentField); }

  FIELDS(currentField, nextField, previousField, buttonToClickOnEnter, errorIcon, savedIcon, fieldFill, errorText,
         savedText, hasStates, populateWithPlaceholderText, errorColor, inactiveColor, savedColor, slideInputField)
  ACTIONS(NormalState, ErrorState, SaveState, OnEndEdit, UpdatePlaceholderText)

 private:
  FieldAttention attention;

  void OnSelect();
  void ShowState(std::optional<Color> color, bool error, bool saved);
};
