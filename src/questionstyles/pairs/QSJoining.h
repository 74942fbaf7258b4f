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
  static constexpr int atHome = -1;

  std::string value;
  int index = atHome;  // the space this tile is in, or `atHome`

  bool IsAtHome() const { return index == atHome; }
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
  void Select(const Ref<JoiningTile>& tile);
  void Deselect() { Select({}); }
  void TapTile(const Ref<JoiningTile>& tile);
  void TapSpace(int space);
  void Place(JoiningTile& tile, int space);  // also takes JoiningTile::atHome
  void SendHomeFrom(int space);
  int SpaceUnder(const JoiningTile& tile) const;  // returns JoiningTile::atHome if there's none
};
