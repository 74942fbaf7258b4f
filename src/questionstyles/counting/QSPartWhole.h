// The child splits counters from a whole onto two parts, or brings them together, and then finds the sum for it.
//
// Texts: `a` is the number of counters, 2 to 10, and `b` may be "combine". With "skipmc" in `d` no sum is asked: the
// child does it twice instead, unless `c` is "onestage".
#pragma once

#include <vector>

#include "engine/drawing/graphics/Group.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerPanel.h"
#include "ui/DraggedPiece.h"

class PartWholeCounter : public DraggedPiece {
 public:
  int index = -1;  // the target plate that it lies on
};

class QSPartWhole : public QuestionStyle {
 public:
  Ref<SceneObject> baseCounter;
  Ref<Group> counterGroup, counterStage;
  Ref<AnswerPanel> mcStage;
  Ref<SceneObject> minusArrows, plusArrows;
  Ref<SceneObject> plate1, plate2, plate3;  // the whole, the left part and the right

  void LoadQuestion(const Question& questionData) override;
  static std::vector<Vec2> GetTrianglePositions(int triangleSize);

  FIELDS(baseCounter, counterGroup, counterStage, mcStage, minusArrows, plusArrows, plate1, plate2, plate3)

 private:
  Question questionData;
  std::vector<Ref<SceneObject>> sortingPlates;
  std::vector<Ref<PartWholeCounter>> counters;
  bool isSecondStage = false, isCombine = false;
  int numCounters = 0;
  int numLeft = 0;  // of a combine question: how many start on plate3

  void AddCounters(const SceneObject& plate, int count);
  void Drop(PartWholeCounter& counter);
  int CountOn(int plate) const;
  void PositionCounters();
  void EndStage(int bond);
  void StartMultipleChoice(int bond);
  void StartSecondStage();
};
