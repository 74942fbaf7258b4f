// The child shares counters between two boxes, so that a comparison of the two is true.
//
// Texts: `a` how many counters, 1 to 10; `b` the signs that may hold, of "<", "=" and ">"; `c` what stands on the
// boxes, "Left|Right".
#pragma once

#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/sorting/ZoneStyle.h"

class QSSortingCounter : public ZoneStyle {
 public:
  Ref<SceneObject> counters;  // its ten children, all in one place
  Ref<SceneObject> leftBox, rightBox;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer() override;

  FIELDS(counters, leftBox, rightBox, answerBox)

 private:
  int numCounters = 1;
  std::string operation;

  bool HoldsWith(int onTheLeft) const;
  int MovesToRight(int onTheLeft) const;
  void ShowMistake() override { answerBox->ShowMistake(); }
};
