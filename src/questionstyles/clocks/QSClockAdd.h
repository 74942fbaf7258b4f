// Some hour numbers are missing from a clock. The child types them on a keypad.
//
// Question fields: `a` has the missing hours, "3, 6, 9", and `b` is the time shown, "10|10". `c` may be "roman".
#pragma once

#include <vector>

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/clocks/QuestionClock.h"
#include "questionstyles/parts/keys/KeypadDoneButton.h"
#include "questionstyles/parts/keys/KeypressDelay.h"
#include "ui/keys/Keypad.h"

// An hour number on the clock, or a blank for it.
class QSClockAddSegment : public Component {
 public:
  Ref<Text> label;
  Ref<SceneObject> caret, underline;

  int Hour() const { return object->SiblingIndex() + 1; }
  bool IsEmpty() const { return label->GetText().empty(); }
  void SetSelected(bool selected);
  void SetText(const std::string& text);  // also shows the caret after the text, if it fits

  FIELDS(label, caret, underline)

 private:
  void ShowCaretIfItFits();
};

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
  Ref<QSClockAddSegment> selectedHour;
  std::vector<Ref<QSClockAddSegment>> inputs;  // the blank segments
  bool useRoman = false;
  KeypressDelay keypressDelay;
  bool hasAutoAdvanced = false;  // the next blank was selected automatically, so Tab mustn't skip it

  void SetUpSegments(const Question& question);
  void SetUpSegment(const Ref<QSClockAddSegment>& segment, bool isBlank);
  void Select(const Ref<QSClockAddSegment>& segment);
  void SelectNeighbouringBlank(int direction);
  void AdvanceToNextBlank();
  void TypeKey(const std::string& key);
  void DeleteLastDigit();
  void ShowTypedText(const std::string& text);
  void CheckAnswer();
  std::string Numeral(int hour) const;
};
