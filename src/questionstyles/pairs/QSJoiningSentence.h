// The child drags the beginnings of sentences onto their endings. The two parts then meet in the middle of the row.
//
// Question fields: `a` to `d` are pairs, "If you heat ice,|it melts."
#pragma once

#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "ui/DraggablePiece.h"
#include "ui/buttons/CTAButton.h"

class QSJoiningSentence : public QuestionStyle {
 public:
  Ref<SceneObject> layout;
  Ref<SceneObject> leftItems, rightItems;    // the pivot of each item is at its joint
  Ref<SceneObject> tileObject, spaceObject;  // templates
  Ref<CTAButton> doneButton;                 // disabled while no pair is joined
  float maxWidth = 760;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();

  FIELDS(layout, leftItems, rightItems, tileObject, spaceObject, doneButton, maxWidth)
  ACTIONS(CheckAnswer)

 private:
  // Each row has one beginning, which is either on the left or joined to the row's ending.
  struct Placement {
    Ref<DraggablePiece> tile;
    bool isJoined = false;
  };
  struct SentenceRow {
    Ref<SceneObject> ending;
    Ref<DraggablePiece> correctTile;
    Placement placement;
    Vec2 tileHome, endingHome;  // in the local space of `layout`
  };
  std::vector<SentenceRow> rows;
  float diagonalWidth = 0;

  Ref<DraggablePiece> AddTile(const std::string& beginning);
  void FitColumns();
  float FitColumnToText(SceneObject& column);
  float WidthOfWidestItem(const SceneObject& column) const;
  void PositionTiles(const Ref<DraggablePiece>& dropped);
  void MoveTileAndEnding(const SentenceRow& row);
};
