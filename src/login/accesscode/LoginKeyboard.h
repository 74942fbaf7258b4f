// An on-screen keyboard for text and password fields, with lower and upper case letters and two pages of symbols.
//
//   <use template="ui/CustomInputField" component="LoginInputField" keyboard="keyboard"/>   a tap shows the keyboard
#pragma once

#include <string>
#include <vector>

#include "engine/input/DeviceKeyboard.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/TextField.h"

// The button that shows the keyboard again. It fades in and out.
class ShowKeyboardButton : public Component {
 public:
  OptionalRef<TextField> inputFieldToFocusWhenPressed;

  void Show();
  void Hide();

  FIELDS(inputFieldToFocusWhenPressed)

 private:
  Tween Fade(float from, float to);
};

class LoginKeyboard : public Component, public ReplacesDeviceKeyboard {
 public:
  OptionalRef<ShowKeyboardButton> showKeyboardButton;
  int backspaceHeldTime = 0;  // in sixtieths of a second; 0 if backspace isn't held
  // One character for each key, in the order of the layout file.
  std::string letterMap = "qwertyuiopasdfghjklzxcvbnm";
  std::string symbolPage1Map = "1234567890@#_&-+()/*\"':;!?";
  std::string symbolPage2Map = "~`|•√π÷×¶△€£$¢^={}\\<%©®[]>";
  std::string currentCharacterMap;
  std::vector<Ref<Button>> buttons;

  void SetInputField(const Ref<TextField>& field);
  Ref<TextField> GetInputField() const { return inputField; }
  void RemoveInputField();  // also hides the keyboard
  void UpdateKeys();
  void SetKeyboardColour(bool isSymbols);  // updates the captions of the keys that change the page
  Routine HoldBackspace();

  void OnEnable() override;
  void OnDisable() override;
  void Start() override;

  FIELDS(showKeyboardButton)
  ACTIONS(RemoveInputField)

 private:
  Ref<TextField> inputField;
  Routine holding;

  void SetUpKey(const Ref<Button>& key);
  void SetUpBackspace(Button& key);
  void TypeCaption(const Ref<Button>& key);
  void ShowCharacterMap(std::string map);
  void ToggleCaseOrPage();
  void ToggleSymbols();
  void Done();
  void ResumeEditing();
};

// Shows the keyboard when its field is tapped.
class LoginInputField : public Component, public HandlesPointerClick {
 public:
  Ref<LoginKeyboard> keyboard;

  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(keyboard)
};

// Places a dropdown's list right below the dropdown, at the same width.
class DropdownTemplate : public Component {
 public:
  void Start() override;
};
