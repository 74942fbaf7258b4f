// The child puts the caret into a sentence and types what is missing there.
//
// Question fields: `a` is the sentence with the missing pieces in braces, "Yes{,} it is raining{.}".
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/caret/CaretText.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSCursorType : public QuestionStyle {
 public:
  Ref<CTAButton> resetButton;
  Ref<CaretText> sentence;
  Ref<Keyboard> keyboard;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void Reset();

  FIELDS(resetButton, sentence, keyboard, answerBox)
  ACTIONS(Reset)

 private:
  std::string plainText;             // the sentence as it's shown at first
  std::vector<std::string> answers;  // the accepted versions of the completed sentence

  void CheckAnswer();
};
