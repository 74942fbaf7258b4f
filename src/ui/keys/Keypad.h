// The number pad on the screen. It types into a text, or hands its keys to whoever set an override. The keys
// of a real keyboard press its own.
//
//   <use template="ui/Keypad" name="keypad"/>
//   keypad->numberOverride = {this, [this](const std::string& key) { PutIn(key); }};
//
// A key is known by its object's name: "Delete", "Done", "Arrow"; the others by their single character.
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
  // --- What the keys do. The extensions run afterwards, the overrides in place of typing and deleting.
  Callback<> arrowAction, doneAction;
  Callback<> backspaceExtension, backspaceOverride;
  Callback<> numberExtension;
  Callback<std::string> numberOverride;  // with the key's text

  Optional<Button> arrowButton, doneButton, deleteButton;  // found at the start; a screen may put in its own before
  Optional<Text> tmpTarget, target;                        // `target` comes first
  bool keypadEnabled = true;                               // off: no real keys
  int maxTextLength = 15;

  // The decimal sign is a comma, as in the texts. Without a translation, Spain reads "0.3" and types it.
  bool OtherLocale();
  bool IsSwitchedOn() const override { return keypadEnabled; }
  const std::vector<Ref<Button>>& Buttons() const { return buttons; }
  Ref<Button> GetButton(const std::string& name) const;
  // Of the template ui/ScriptKeypad: "Script", "Superscript" or "Subscript".
  void ShowFace(const std::string& face);

  void Start() override;
  void Update() override;

  FIELDS(arrowButton, doneButton, deleteButton, tmpTarget, target, maxTextLength)

 private:
  std::optional<bool> otherLocale;
  std::vector<Ref<Button>> buttons;

  void SetUpKey(const Ref<Button>& key);
  Optional<Text> Target() const { return target ? target : tmpTarget; }
  void PressCharacter(const std::string& character);
  void PressDelete();
  void PressKeyFor(const std::string& typed);
};
