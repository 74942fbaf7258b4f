// Look at the word, cover it, write it. The keyboard works only while the word is covered.
//
// Texts: `question` is the word.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/WordCover.h"
#include "ui/keys/Keyboard.h"

class QSLcwc : public QuestionStyle {
 public:
  Ref<Keyboard> keyboard;
  Ref<WordCover> sliderTab;
  Ref<AnswerBox> answerBox;
  float maxTextWidth = 1000;  // of what is typed beyond the length of the word

  void LoadQuestion(const Question& questionData) override;

  FIELDS(keyboard, sliderTab, answerBox, maxTextWidth)

 private:
  std::string word;

  void KeepInBox();
  void CheckAnswer();
  void SubmitMistake();
};
