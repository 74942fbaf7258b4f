// The child drags the beginnings of sentences onto their endings. A joined pair meets in the middle of its row.
//
// Texts: `a` to `d` are pairs, "If you heat ice,|it melts."
#pragma once

#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "ui/DraggedPiece.h"
#include "ui/buttons/CTAButton.h"

class QSJoiningSentence : public QuestionStyle {
 public:
  Ref<SceneObject> layout;
  Ref<SceneObject> leftItems, rightItems;    // the pivots of items are at their joints
  Ref<SceneObject> tileObject, spaceObject;  // one of each, to copy
  Ref<CTAButton> doneButton;                 // off until a pair is joined
  float maxWidth = 760;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();

  FIELDS(layout, leftItems, rightItems, tileObject, spaceObject, doneButton, maxWidth)
  ACTIONS(CheckAnswer)

 private:
  // Every row has one beginning: at the left, or joined to the row's ending.
  struct Placement {
    Ref<DraggedPiece> tile;
    bool isJoined = false;
  };
  struct SentenceRow {
    Ref<SceneObject> ending;
    Ref<DraggedPiece> rightTile;
    Placement placement;
    Vec2 tileHome, endingHome;  // in `layout`
  };
  std::vector<SentenceRow> rows;
  float diagonalWidth = 0;

  float FitColumn(SceneObject& column);
  void PositionTiles(const Ref<DraggedPiece>& dropped);
  void MoveToPlaces(const SentenceRow& row);
};
