// The child breaks a text into lines.
//
// Texts: `a` is the text, with a pair of braces wherever a new line begins. What stands in them is never shown.
#pragma once

#include <string>
#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/caret/CaretText.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSInsertNL : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton, resetButton;
  Ref<CaretText> paragraph;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void ResetQuestion();
  void AddNewLine();
  void TakeBackNewLine();  // the latest
  void CheckAnswer();
  void Update() override;

  FIELDS(doneButton, resetButton, paragraph, answerBox)
  ACTIONS(ResetQuestion, AddNewLine, CheckAnswer)

 private:
  std::string startingText;
  bool isKeyResting = false;              // a second press at once adds no second line
  std::vector<std::string> earlierTexts;  // before each new line

  void EnableButtons(bool enabled);
};
