// The child puts the sections of a passage back in order, by dragging or tapping them onto the answer lines.
//
// Question fields: `a` has the sections, "The cat|sat on|the mat."; "NL" in `b` puts each of them on a line of its own.
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/DraggablePiece.h"

class QSSectioning : public QuestionStyle {
 public:
  struct Tile {
    Ref<DraggablePiece> piece;
    Ref<Text> label;
    Vec2 place;  // the tile's position, or where it will land

    float Width() const { return piece->object->Width(); }
  };

  Ref<Group> doneButton;
  Ref<SceneObject> board, tileLayer, tileTemplate, maxTileWidth;
  std::vector<Ref<SceneObject>> rows;  // the answer lines; the layout has the first, and more are made as needed
  Ref<SceneObject> ruling;             // the visible line that a row is written on
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();

  FIELDS(doneButton, board, tileLayer, tileTemplate, maxTileWidth, rows, ruling, answerBox)
  ACTIONS(DoneButtonPressed)

 private:
  static constexpr float xPadding = 40, rowDistance = 100;
  static constexpr int overSizedTileThreshold = 2;

  std::vector<Tile> tiles;
  std::vector<int> sortedIndices;  // indices of the tiles in the answer, in order
  std::string finalSentence;
  bool alwaysStartNewLine = false;

  void AddTile(const std::string& section);
  void SizeTiles();
  void DecreaseTileWidthIfRequired();
  int GetOversizedTiles() const;  // returns the number of tiles that are wider than half of maxTileWidth
  void ReduceTileSizes(float factor);
  int LinesNeeded() const;
  void AddAnswerLines();
  float LayOutTilePool();
  size_t LayOutPoolRow(size_t firstTile, float y);
  void FitBoard(float contentBottom);

  void DropTile(int index);
  void MoveToLineAt(float y, int index);
  void TapTile(int index);
  void ChoosePlaces();
  void MoveTilesToPositions();
  void UpdateDoneButton();
};
