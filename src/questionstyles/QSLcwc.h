// Look at the word, cover it, write it. The keyboard works only while the word is covered.
//
// Texts: `question` is the word.
#pragma once

#include "questionstyles/AnswerBox.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/WordCover.h"
#include "ui/Keyboard.h"

class QSLcwc : public QuestionStyle {
 public:
  Ref<Keyboard> keyboard;
  Ref<WordCover> sliderTab;
  Ref<AnswerBox> answerBox;
  float maxTextWidth = 1000;  // of what is typed

  void LoadQuestion(const Question& questionData) override;

  FIELDS(keyboard, sliderTab, answerBox, maxTextWidth)

 private:
  std::string word;

  void KeepInBox();
  void CheckAnswer();
  void SubmitMistake();
};
