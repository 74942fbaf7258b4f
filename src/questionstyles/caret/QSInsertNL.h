// The child breaks a passage into lines.
//
// Question fields: `a` is the passage, with a pair of braces wherever a new line begins. Text inside the braces is
// never shown.
#pragma once

#include <string>
#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/caret/CaretText.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/keys/KeypressDelay.h"
#include "ui/buttons/CTAButton.h"

class QSInsertNL : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton, resetButton;
  Ref<CaretText> paragraph;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void ResetQuestion();
  void AddNewLine();
  void UndoNewLine();  // removes the line break that was added last
  void CheckAnswer();
  void Update() override;

  FIELDS(doneButton, resetButton, paragraph, answerBox)
  ACTIONS(ResetQuestion, AddNewLine, CheckAnswer)

 private:
  std::string startingText;
  KeypressDelay keypressDelay;
  std::vector<std::string> undoHistory;  // the text before each new line was added

  void IgnoreDoublePress();
  void EnableButtons(bool enabled);
};
