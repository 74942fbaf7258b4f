// The on-screen number pad. It types into a label, or passes its keys to an override. Typing on a real keyboard presses
// the keys on the screen.
//
//   <use template="ui/Keypad" name="keypad"/>
//   keypad->numberOverride = {this, [this](const std::string& key) { PutIn(key); }};
//
// Keys are identified by their object's name: "Delete", "Done", "Arrow". The others have a one-character caption.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/input/DeviceKeyboard.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class Keypad : public Component, public ReplacesDeviceKeyboard {
 public:
  // --- What the keys do. Extensions run after the normal action, overrides instead of it.
  Callback<> arrowAction, doneAction;
  Callback<> backspaceExtension, backspaceOverride;
  Callback<> numberExtension;
  Callback<std::string> numberOverride;  // with the key's text

  OptionalRef<Button> arrowButton, doneButton, deleteButton;  // found by Start; a screen may set its own before that
  OptionalRef<Text> tmpTarget, target;                        // if both are set, `target` is used
  bool keypadEnabled = true;                                  // false ignores the real keyboard
  int maxTextLength = 15;

  // True if the app's language uses a decimal comma. The child's country doesn't matter: without a Spanish translation,
  // a child in Spain reads "0.3", so they also type it that way.
  bool OtherLocale();
  bool IsSwitchedOn() const override { return keypadEnabled; }
  const std::vector<Ref<Button>>& Buttons() const { return buttons; }
  Ref<Button> GetButton(const std::string& name) const;
  // For the template ui/ScriptKeypad: shows the captions named "Script", "Superscript" or "Subscript".
  void ShowLayout(const std::string& layout);

  void Start() override;
  void Update() override;

  FIELDS(arrowButton, doneButton, deleteButton, tmpTarget, target, maxTextLength)

 private:
  std::optional<bool> otherLocale;
  std::vector<Ref<Button>> buttons;

  void SetUpKey(const Ref<Button>& key);
  OptionalRef<Text> Target() const { return target ? target : tmpTarget; }
  void PressCharacter(const std::string& character);
  void PressDelete();
  void PressMatchingKey(const std::string& typed);
};
