// A jigsaw: the child puts the square pieces of a picture on a board. The answer is marked as soon as the board is
// full.
//
// Question fields: `a` is the picture, "#farm". If `b` is "3", there are nine pieces, otherwise four.
#pragma once

#include "engine/ui/Groups.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/TileStyle.h"

class QSJigsaw : public TileStyle {
 public:
  Ref<SceneObject> horizontalLine, verticalLine, spaceObject, tileObject;  // templates
  Ref<SceneObject> boardLines;                                             // behind the spaces
  Ref<Grid> board, homes;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  int SpaceUnder(const DragTile& tile) const override { return NearestSpace(tile.object->Position(), 200); }

  FIELDS(horizontalLine, verticalLine, spaceObject, tileObject, boardLines, board, homes, answerBox)

 private:
  struct Puzzle {
    int side;        // pieces in a row
    float minScale;  // for pieces at home
    Vec2 homeGap;
  };
  Puzzle puzzle = {};

  float CellSize() const { return board->object->Width() / float(puzzle.side); }
  void BuildBoard();
  void DrawLines();
  void BuildPieces(const std::string& imageName);
  void SetUpPiece(SceneObject& piece, int space, const std::string& imageName);
  void DropPiece(DragTile& tile);
  void ScaleForPlace(DragTile& tile, float seconds);

  void DisplaceTile(DragTile& tile, int space) override;
  void OnTileDragged(DragTile& tile) override;
  void OnTileLanded(DragTile& tile) override;
  void OnTilesRearranged() override;
  void ShowMistake() override { answerBox->ShowMistake(); }
};
