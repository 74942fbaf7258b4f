// A form field with a message below it that says what is wrong.
//
//   <use template="ui/CustomTextInputField" name="email" keyboardType="EmailAddress" nextField="password/inputField"/>
//
//   auto response = co_await formValidation->EmailValidation(email->inputField, Constants::Parent);
//   email->UpdateField(response.validated, response.message);
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/forms/FormFields.h"
#include "ui/forms/RichTextField.h"
#include "ui/forms/TouchScreenKeyboard.h"

class CustomTextInputField : public Component, public ChoosesDeviceKeyboard {
 public:
  Ref<RichTextField> inputField;
  OptionalRef<TextField> nextField, formFirstField;
  OptionalRef<Button> buttonToClickOnEnter;
  Ref<Text> messageText;
  bool showMessageOnStart = false;  // also shows the message whenever the field returns to its normal look
  OptionalRef<SceneObject> completeIcon, errorIcon;
  Ref<UIRoundedRect> fill, errorFill;
  Color activeColor, errorColor, messageColor, normalColor, validatedColor;
  TouchScreenKeyboard::Layout keyboardType = TouchScreenKeyboard::Layout::Default;
  OptionalRef<SlideInputField> slideInputField;
  std::optional<TouchScreenKeyboard> touchScreenKeyboard;
  bool onEndEditTriggered = false;  // since the last frame

  // Shows the result of a check. By default, keeps the old message. The message is visible if it's new and the check
  // has failed, or if `alwaysShowMessage` is set.
  virtual void UpdateField(bool validated, std::optional<std::string> newMessage = {}, bool alwaysShowMessage = false);
  virtual void NormalState(bool resetField = false, std::optional<std::string> newMessage = {});
  virtual void ErrorState(std::optional<std::string> errorMessage = {});
  bool ReturnPressed() const;  // in this frame
  DeviceKeyboard::Layout KeyboardLayout() const override { return keyboardType; }
  void LogSelection(const std::string& inputName);
  static bool IsChromebook() { return TouchScreenKeyboard::isOnChromebook; }

  void Start() override;
  void Update() override;
  void LateUpdate() override;

  FIELDS(inputField, nextField, formFirstField, buttonToClickOnEnter, messageText, showMessageOnStart, completeIcon,
         errorIcon, fill, errorFill, activeColor, errorColor, messageColor, normalColor, validatedColor, keyboardType,
         slideInputField)
  ACTIONS(LogSelection)

 private:
  FieldFocusTracker attention;

  void ShowVerdict(bool validated);
  void SetBorderColours(const Color& normal, const Color& active);
  void UpdateIcons(bool complete, bool error);
  void MoveFocusWithKeys();
};
