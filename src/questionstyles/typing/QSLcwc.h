// The child looks at a word, covers it and types it. The keyboard only works while the word is covered.
//
// Question fields: `question` is the word.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/typing/WordCover.h"
#include "ui/keys/Keyboard.h"

class QSLcwc : public QuestionStyle {
 public:
  Ref<Keyboard> keyboard;
  Ref<WordCover> sliderTab;
  Ref<AnswerBox> answerBox;
  float maxTextWidth = 1000;  // only applies to text that is longer than the word

  void LoadQuestion(const Question& questionData) override;

  FIELDS(keyboard, sliderTab, answerBox, maxTextWidth)

 private:
  std::string word;

  void RemoveOverflowingLetter();
  void CheckAnswer();
};
