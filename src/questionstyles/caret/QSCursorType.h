// The child sets a caret into a sentence and types what is missing there.
//
// Texts: `a` is the sentence with the missing pieces in braces, "Yes{,} it is raining{.}".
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
  std::string plainText;             // as it is given
  std::vector<std::string> answers;  // as it may be typed

  void CheckAnswer();
};
