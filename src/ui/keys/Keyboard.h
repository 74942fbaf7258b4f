// The letter keyboard on the screen. It types into a text, and the keys of a real keyboard press its own.
//
//   <use template="ui/Keyboard" name="keyboard"/>
//   keyboard->target = answer;
//   keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
//
// A key is known by its caption, or by its object's name: "Backspace", "CapsLock", "Done", "Symbols".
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
  // --- What the keys do. The extensions run afterwards, the overrides in place of typing and deleting.
  Callback<> backspaceExtension, backspaceOverride;
  Callback<> doneExtension;  // an empty box is no answer: nothing happens
  Callback<> letterExtension;
  Callback<std::string> letterOverride;  // with the key's text
  Callback<int> arrowKeyCallback;        // -1 to the left, 1 to the right

  Optional<Text> target;
  int maxTextLength = 15;
  bool keyboardEnabled = true;  // off: no real keys and no repeats

  Color letterBackgroundColour, letterKeyColour, symbolBackgroundColour, symbolKeyColour;
  Ref<Button> confirmationYes;
  Ref<SceneObject> confirmationOverlay;

  void RemoveCharacter();
  void SetKeyboardColour(bool isSymbols);
  void Disable();
  void Enable();
  void FadeOutAsCorrect();  // off, with only the green Done key standing out
  // Off, until the layout file's buttons on the overlay hide it and call Enable.
  void ShowConfirmationOverlay(Callback<> confirmationCallback);

  bool IsSwitchedOn() const override { return keyboardEnabled && !confirmationOverlay->IsActive(); }
  bool IsDisabled() const { return disabled; }
  const std::vector<Ref<Button>>& Buttons() const { return buttons; }

  void Start() override;
  void Update() override;

  FIELDS(target, maxTextLength, letterBackgroundColour, letterKeyColour, symbolBackgroundColour, symbolKeyColour,
         confirmationYes, confirmationOverlay)
  ACTIONS(RemoveCharacter, Disable, Enable)

 private:
  enum class Letters { Small, Capital };
  struct DoneColours {
    Color face, caption;
  };

  std::vector<Ref<Button>> buttons;  // the keys
  int backspaceHeldTime = 0;         // in steps of 0.02 s; 0: not held
  Routine repeatedBackspace, repeatedArrow;
  bool disabled = false;
  bool hasTyped = false;
  bool shiftDown = false;                  // as last seen
  std::optional<DoneColours> doneColours;  // as laid out, while it is green

  bool TakesKeys() const;
  bool HasAnswer() const;
  void SetUpKey(const Ref<Button>& key);
  Ref<Button> FindKey(const std::string& caption) const;
  Ref<Button> FindKeyNamed(const std::string& name) const;

  void PressLetter(const std::string& letter);
  void DeleteCharacter();
  void HoldBackspace();
  Routine RepeatBackspace();

  void ToggleCase();
  void SwitchLayout();
  void ShowLetters(Letters letters);
  void ShowSymbols();
  void ColourCapsLock(bool isSymbols);
  void ColourDone(const DoneColours& colours);
  void SwitchKeys(bool on);

  void FollowBackspace();
  void FollowShift();
  void PressKeyFor(char32_t typed);
  void HoldArrow(Key key, int direction);
  Routine RepeatArrow(Key key, int direction);
};
