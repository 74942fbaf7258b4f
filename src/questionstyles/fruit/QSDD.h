// The child puts the right number of fruit into the basket.
//
// Question fields: `a` is that number, and `b` the fruit on the tree: "5|#DDAPPLE".
#pragma once

#include "questionstyles/fruit/FruitScene.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/buttons/CTAButton.h"

class QSDD : public QuestionStyle {
 public:
  Ref<FruitScene> scene;
  Ref<CTAButton> doneButton;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer() { SubmitAndShakeIfWrong(*this, scene->FruitCountIn(0) == correctNumFruit, *doneButton->object); }

  FIELDS(scene, doneButton)
  ACTIONS(CheckAnswer)

 private:
  int correctNumFruit = 0;
};
