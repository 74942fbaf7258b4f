// The child turns a wheel to the right spelling.
//
// Texts: `question` is the word, `a` its spellings with bars between them. "mis" at the front stands for the word.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/PickerWheel.h"

class QSMCPW : public QuestionStyle {
 public:
  Ref<PickerWheel> pickerWheel;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();
  void Turn(int items);  // 1: down
  void Update() override;

  FIELDS(pickerWheel, answerBox)
  ACTIONS(DoneButtonPressed)

 private:
  std::string correctSpelling;
};
