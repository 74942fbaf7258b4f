// A number with a space on each side, into which the child moves the tiles with the previous and the next number.
//
// Question fields: `a` is the middle number; `b` has up to two wrong numbers, "2,9".
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/parts/TileStyle.h"

class QSNLConsecutive : public TileStyle {
 public:
  Ref<SceneObject> spaceBefore, spaceAfter, tileRow;
  Ref<Text> middleLabel;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(spaceBefore, spaceAfter, tileRow, middleLabel)

 private:
  int64_t middle = 0;

  std::vector<int64_t> ChooseTileNumbers(const std::string& distractors) const;
  void SetUpTile(SceneObject& tileObject, int64_t number);
  void DropNumber(DragTile& tile);
  void TapNumber(DragTile& tile);
  void OnTileMoved(DragTile& tile);
  void CheckAnswer();
  void OnTileLanded(DragTile& tile) override;
  void ShowMistake() override;
  // Space 0 is for the previous number, and space 1 for the next one.
  bool IsCorrect(const DragTile& tile) const { return tile.value == std::to_string(middle + 2 * tile.index - 1); }
  static void ResetDisplay(DragTile& tile);
};
