// The on-screen letter keyboard. It types into a label. Typing on a real keyboard presses the keys on the screen.
//
//   <use template="ui/Keyboard" name="keyboard"/>
//   keyboard->target = answer;
//   keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/input/DeviceKeyboard.h"
#include "engine/input/Keys.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

class Keyboard : public Component, public ReplacesDeviceKeyboard {
 public:
  // --- What the keys do. Extensions run after the normal action, overrides instead of it.
  Callback<> backspaceExtension, backspaceOverride;
  Callback<> doneExtension;  // only called if there's an answer
  Callback<> letterExtension;
  Callback<std::string> letterOverride;  // with the key's text
  Callback<int> arrowKeyCallback;        // -1 for left, 1 for right

  OptionalRef<Text> target;
  int maxTextLength = 15;
  bool keyboardEnabled = true;  // false ignores the real keyboard and stops repeats

  Color letterBackgroundColour, letterKeyColour, symbolBackgroundColour, symbolKeyColour;
  Ref<Button> backspaceKey, capsLockKey, doneKey, symbolsKey;
  Ref<Button> confirmationYes;
  Ref<SceneObject> confirmationOverlay;

  void RemoveCharacter();
  void SetKeyboardColour(bool isSymbols);  // also disables the caps lock key while the keys show symbols
  void Disable();
  void Enable();
  void FadeOutAsCorrect();  // disables the keyboard and highlights the Done key in green
  // Disables the keyboard. The overlay's buttons, as set up in the layout file, hide the overlay and call Enable.
  void ShowConfirmationOverlay(Callback<> confirmationCallback);

  bool IsSwitchedOn() const override { return keyboardEnabled && !confirmationOverlay->IsActive(); }
  bool IsDisabled() const { return disabled; }
  const std::vector<Ref<Button>>& Buttons() const { return buttons; }

  void Start() override;
  void Update() override;

  FIELDS(target, maxTextLength, letterBackgroundColour, letterKeyColour, symbolBackgroundColour, symbolKeyColour,
         backspaceKey, capsLockKey, doneKey, symbolsKey, confirmationYes, confirmationOverlay)
  ACTIONS(RemoveCharacter, Disable, Enable)

 private:
  enum class Letters { Small, Capital };
  struct DoneColours {
    Color face, caption;
  };

  std::vector<Ref<Button>> buttons;  // the keys
  int backspaceHeldTime = 0;         // in steps of 0.02 s; 0 if it isn't held
  Routine repeatedBackspace, repeatedArrow;
  bool disabled = false;
  bool hasTyped = false;
  bool shiftDown = false;                          // true if Shift was held when it was last checked
  std::optional<DoneColours> originalDoneColours;  // the Done key's original colours, while it is green

  bool AcceptsKeys() const;
  bool HasAnswer() const;
  bool TypesCharacter(const Ref<Button>& key) const;
  Ref<Button> FindKey(const std::string& caption) const;

  void PressLetter(const std::string& letter);
  void ApplyBackspace();
  void HoldBackspace();
  Routine RepeatBackspace();

  void ToggleCase();
  void ToggleSymbols();
  bool ShowsSymbols() const;
  void SwitchToLetters(Letters letters);
  void SwitchToSymbols();
  void ShowLetters(Letters letters);  // only changes the captions, like ShowSymbols
  void ShowSymbols();
  void UpdateSymbolsKey(bool isSymbols);
  void UpdateCapsLockKey(bool isSymbols);
  void SetDoneKeyColours(const DoneColours& colours);
  void SetKeysEnabled(bool on);

  void HandleBackspaceKey();
  void HandleShiftKey();
  void PressMatchingKey(char32_t typed);
  void HoldArrow(Key key, int direction);
  Routine RepeatArrow(Key key, int direction);
};
