// The child shares counters between two boxes, so that the comparison between the two numbers is true.
//
// Question fields: `a` is the number of counters, 1 to 10. `b` has the comparison signs that are accepted, any of "<",
// "=" and ">". `c` has the labels of the boxes, "Left|Right".
#pragma once

#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/sorting/ZoneStyle.h"

class QSSortingCounter : public ZoneStyle {
 public:
  Ref<SceneObject> counters;  // has ten children, all at the same position
  Ref<SceneObject> leftBox, rightBox;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer() override;

  FIELDS(counters, leftBox, rightBox, answerBox)

 private:
  int numCounters = 1;
  std::string operation;

  void PlaceCounters();
  bool IsComparisonTrue(int leftCount) const;
  int MovesToSolution(int leftCount) const;
  void ShowMistake() override { answerBox->ShowMistake(); }
};
