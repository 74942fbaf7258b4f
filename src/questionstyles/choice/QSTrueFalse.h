// The child decides whether a sentence is true or false. The screen gets one of four colour schemes.
//
// Question fields: `a` is "true" if the sentence is true. Anything else means that it's false.
#pragma once

#include "questionstyles/QuestionStyle.h"

class QSTrueFalse : public QuestionStyle {
 public:
  Ref<Button> trueButton, falseButton;
  Ref<Graphic> lowerArea, trueEdge, trueFace, trueLabel, falseRing, falseFace, falseLabel;
  Ref<Image> tick, cross;  // for children who can't read yet

  void LoadQuestion(const Question& questionData) override;

  FIELDS(trueButton, falseButton, lowerArea, trueEdge, trueFace, trueLabel, falseRing, falseFace, falseLabel, tick,
         cross)

 private:
  void ApplyRandomColours();
  void Submit(bool isTrueChosen, bool isCorrect);
};
