// The child adds fruit to a basket that may already have some. When there are enough, a multiple-choice question
// follows.
//
// Question fields: `question` has two prompts, separated by a bar. `a` is the number in the basket at the start, and
// `d` the number to add. `b` is all the fruit, "8|#DDAPPLE", and `c` the answers, the right one first.
#pragma once

#include "questionstyles/fruit/FruitScene.h"

class QSDDMC : public QuestionStyle {
 public:
  Ref<FruitScene> scene;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(scene)

 private:
  int correctNumFruit = 0;

  void CheckFruitInBasketCorrect();
};
