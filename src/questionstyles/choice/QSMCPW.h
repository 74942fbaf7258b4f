// The child turns a wheel to the right spelling.
//
// Question fields: `question` is the word, and `a` its spellings, separated by bars. If the first is "mis", it stands
// for the word itself.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/PickerWheel.h"

class QSMCPW : public QuestionStyle {
 public:
  Ref<PickerWheel> pickerWheel;
  Ref<AnswerBox> answerBox;
  Ref<SceneObject> upArrow, downArrow;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();
  void SelectItemAbove() { Turn(-1); }
  void SelectItemBelow() { Turn(1); }
  void Update() override;

  FIELDS(pickerWheel, answerBox, upArrow, downArrow)
  ACTIONS(DoneButtonPressed, SelectItemAbove, SelectItemBelow)

 private:
  void Turn(int direction);  // 1: down, -1: up

  std::string correctSpelling;
};
