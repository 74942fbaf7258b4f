// The child shares the fruit equally among the baskets. Then a multiple-choice question follows.
//
// Question fields: `question` has two prompts, separated by a bar. `a` is the number of baskets, `b` the fruit,
// "6|#DDAPPLE", and `c` the answers, the right one first.
#pragma once

#include "questionstyles/fruit/FruitScene.h"
#include "ui/buttons/CTAButton.h"

class QSDM : public QuestionStyle {
 public:
  Ref<FruitScene> scene;
  Ref<CTAButton> doneButton;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();

  FIELDS(scene, doneButton)
  ACTIONS(CheckAnswer)

 private:
  int numBaskets = 0;

  void CheckAllFruitPlaced() { doneButton->SetInteractable(scene->FruitCountIn(DDFruit::onTree) == 0); }
  void ShowMCOptions();
};
