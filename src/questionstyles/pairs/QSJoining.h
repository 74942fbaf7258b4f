// The child moves each tile to its partner, by dragging it, or by tapping first the tile and then the partner.
//
// Question fields: `a` to `d` are pairs, "cat|kitten". The first parts are the tiles.
#pragma once

#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/pairs/QuestionPairs.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/DraggablePiece.h"

class JoiningTile : public DraggablePiece {
 public:
  std::string value;
  int index = -1;  // the space this tile is in, or -1 if it's at home
};

class QSJoining : public QuestionStyle {
 public:
  Ref<SceneObject> tileTemplate, spaceTemplate;
  Ref<SceneObject> tileGroup, spaceGroup;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();  // marks the answer if every tile is in a space

  FIELDS(tileTemplate, spaceTemplate, tileGroup, spaceGroup, answerBox)

 private:
  std::vector<pairs::Pair> partners;
  std::vector<Ref<JoiningTile>> topTiles;
  Ref<JoiningTile> currentlySelectedTile;

  void AddTile(const std::string& value);
  void AddSpace(const std::string& value);
  void Select(const Ref<JoiningTile>& tile);  // null deselects the selected tile
  void TapTile(const Ref<JoiningTile>& tile);
  void Place(JoiningTile& tile, int space);
  int SpaceUnder(const JoiningTile& tile) const;
};
