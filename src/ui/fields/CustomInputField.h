// Makes a plain TextField part of a form. The field can look normal, wrong or saved, Return and Tab move to the next
// field, and the last value becomes the placeholder.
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
  OptionalRef<TextField> nextField, previousField;
  OptionalRef<Button> buttonToClickOnEnter;
  Ref<SceneObject> errorIcon, savedIcon, fieldFill;
  Ref<Text> errorText, savedText;
  bool hasStates = false;  // the field looks normal again when it's selected
  // When the field is selected, its placeholder becomes the text, except for passwords.
  bool populateWithPlaceholderText = true;
  std::optional<Color> errorColor, inactiveColor, savedColor;  // if not set, the colour doesn't change
  OptionalRef<SlideInputField> slideInputField;
  std::optional<TouchScreenKeyboard> touchScreenKeyboard;

  void NormalState();
  void ErrorState(const std::string& errorMessage);
  void SaveState();
  // The layout file calls this when editing ends. On-screen keyboards also call it for their own Return key.
  void OnEndEdit();
  void UpdatePlaceholderText();  // sets the placeholder to the text, unless the text is empty or a single space
  static bool IsChromebook() { return TouchScreenKeyboard::isOnChromebook; }

  void Start() override;
  void Update() override;
  void LateUpdate() override { attention.RecordFocus(*currentField); }

  FIELDS(currentField, nextField, previousField, buttonToClickOnEnter, errorIcon, savedIcon, fieldFill, errorText,
         savedText, hasStates, populateWithPlaceholderText, errorColor, inactiveColor, savedColor, slideInputField)
  ACTIONS(NormalState, ErrorState, SaveState, OnEndEdit, UpdatePlaceholderText)

 private:
  FieldFocusTracker attention;

  void OnSelected();
  void OpenDeviceKeyboard();
  void ShowState(std::optional<Color> color, bool error, bool saved);
};
