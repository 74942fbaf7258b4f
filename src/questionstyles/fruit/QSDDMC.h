// The child adds fruit to those in the basket. When there are enough, a question with four answers follows.
//
// Texts: two prompts, parted by a bar. `a` is the number in the basket and `d` the number to add. `b` is all the fruit,
// "8|#DDAPPLE", and `c` the answers, the right one first.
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
