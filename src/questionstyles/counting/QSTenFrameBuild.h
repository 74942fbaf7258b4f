// The child shows a number on empty ten frames, with single counters and whole sets.
//
// Question fields: `a` is the number, and `b` the size of a set, 2 to 5. If `c` is "down", the frames fill up column by
// column.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/counting/CounterFrames.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSTenFrameBuild : public QuestionStyle {
 public:
  Ref<SceneObject> counterSetSource, counterSource;
  Ref<CounterFrames> tenframes;
  Ref<CTAButton> doneButton;  // disabled while the frames are empty

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed() { SubmitAndShakeIfWrong(*this, tenframes->Count() == targetCounters, *tenframes->object); }
  void ResetButtonPressed() { tenframes->Clear(); }

  FIELDS(counterSetSource, counterSource, tenframes, doneButton)
  ACTIONS(DoneButtonPressed, ResetButtonPressed)

 private:
  int targetCounters = 0;

  void MakeCounterSet(int size);
};
