// The child splits a whole into two parts by moving counters, or puts the parts together, and then picks the right sum.
//
// Question fields: `a` is the number of counters, 2 to 10. `b` may be "combine". If `d` is "skipmc", there is no
// question about the sum; instead, the child moves the counters twice, or only once if `c` is "onestage".
#pragma once

#include <vector>

#include "engine/drawing/graphics/Group.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerPanel.h"
#include "ui/DraggablePiece.h"

class PartWholeCounter : public DraggablePiece {
 public:
  static constexpr int atHome = -1;
  int index = atHome;  // the target plate this counter is on, or `atHome`
};

class QSPartWhole : public QuestionStyle {
 public:
  Ref<SceneObject> baseCounter;
  Ref<Group> counterGroup, counterStage;
  Ref<AnswerPanel> mcStage;
  Ref<SceneObject> minusArrows, plusArrows;  // show where the counters go: into the whole, or into the parts
  Ref<SceneObject> plate1, plate2, plate3;   // the whole, the left part and the right part

  void LoadQuestion(const Question& questionData) override;
  static std::vector<Vec2> GetTrianglePositions(int triangleSize);

  FIELDS(baseCounter, counterGroup, counterStage, mcStage, minusArrows, plusArrows, plate1, plate2, plate3)

 private:
  Question questionData;
  std::vector<Ref<SceneObject>> sortingPlates;
  std::vector<Ref<PartWholeCounter>> counters;
  bool isSecondStage = false, isCombine = false;
  int numCounters = 0;
  int numLeft = 0;  // in a combine question, the number of counters that start on plate3

  void StartStage();
  void AddCounters(const SceneObject& plate, int count);
  void Drop(PartWholeCounter& counter);
  int CounterCountOn(int plate) const;
  void PositionCounters();
  void EndStage(int leftPart);
  void StartMultipleChoice(int leftPart);
  void ShowSums(const std::vector<std::string>& sums);
  void StartSecondStage();
};
