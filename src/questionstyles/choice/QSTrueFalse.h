// Is the sentence true or false? The screen gets one of four colour schemes.
//
// Texts: `a` is "true"; whatever else it is, the sentence is false.
#pragma once

#include "questionstyles/QuestionStyle.h"

class QSTrueFalse : public QuestionStyle {
 public:
  Ref<Button> trueButton, falseButton;
  Ref<Graphic> lowerArea, trueEdge, trueFace, trueLabel, falseRing, falseLabel;
  Ref<Image> tick, cross;  // for those who cannot read yet

  void LoadQuestion(const Question& questionData) override;

  FIELDS(trueButton, falseButton, lowerArea, trueEdge, trueFace, trueLabel, falseRing, falseLabel, tick, cross)

 private:
  void ColourScreen();
  void Submit(Button& button, bool isRight, const char* answer);
};
