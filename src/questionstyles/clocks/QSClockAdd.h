// Some hour numbers are missing from a clock. The child types them on a keypad.
//
// Question fields: `a` has the missing hours, "3, 6, 9", and `b` is the time shown, "10|10". `c` may be "roman".
#pragma once

#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/clocks/QuestionClock.h"
#include "questionstyles/parts/keys/KeypadDoneButton.h"
#include "ui/keys/Keypad.h"

class QSClockAdd : public QuestionStyle {
 public:
  Ref<KeypadDoneButton> doneButton;
  Ref<QuestionClock> clock;
  Ref<SceneObject> labels;  // twelve segments, named after their hours
  Ref<Keypad> digitKeypad, romanKeypad;

  void LoadQuestion(const Question& questionData) override;
  void Deselect();
  void Update() override;

  FIELDS(doneButton, clock, labels, digitKeypad, romanKeypad)
  ACTIONS(Deselect)

 private:
  Ref<Keypad> popup;  // the keypad in use
  Ref<SceneObject> selectedHour;
  std::vector<Ref<SceneObject>> inputs;  // the blank segments
  bool useRoman = false;
  bool isTabBlocked = false;     // true for a moment after Tab was pressed
  bool hasAutoAdvanced = false;  // the next blank was selected automatically, so Tab mustn't skip it

  void SetUpSegments(const Question& question);
  void Select(const Ref<SceneObject>& segment);
  void SelectNeighbouringBlank(int direction);
  void AdvanceToNextBlank();
  void TypeKey(const std::string& key);
  void DeleteLastDigit();
  void ShowTypedText(const std::string& text);
  void CheckAnswer();
  std::string Numeral(const SceneObject& segment) const;
};
