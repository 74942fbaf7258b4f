// A word is hidden on a board of letters. The child slides over the word or taps its letters, from either end, and then
// presses Done.
//
// Question fields: the word is `question` in spelling, and `a` elsewhere.
#pragma once

#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/puzzles/WordSearchBoard.h"
#include "ui/buttons/CTAButton.h"

class QSWordSearchTile : public Component {
 public:
  Ref<Text> tileLabel;
  Ref<Graphic> tileBackground;
  Ref<SceneObject> middle;  // only the middle catches a sliding finger, so that diagonal lines don't select neighbours
  WordSearchBoard::Cell cell;

  void SetSelected(bool isSelected);

  FIELDS(tileLabel, tileBackground, middle)
};

class QSWordSearch : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton, resetButton;
  Ref<Dictionaries> dictionaries;
  Ref<SceneObject> correctWordBorder;
  Ref<SceneObject> boardArea;
  Ref<Grid> wordSearchGrid;
  Ref<QSWordSearchTile> tileTemplate;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckWord();
  void DeactivateTiles();
  void ShowHint();

  FIELDS(doneButton, resetButton, dictionaries, correctWordBorder, boardArea, wordSearchGrid, tileTemplate, answerBox)
  ACTIONS(CheckWord, DeactivateTiles)

 private:
  using Tile = Ref<QSWordSearchTile>;
  static constexpr double correctAnswerDelay = 0.25;

  std::string wordToFind;
  WordSearchBoard board;
  std::vector<Tile> tiles;        // row by row
  std::vector<Tile> activeTiles;  // in the order of their selection
  Tile tileUnderFinger;           // null unless a finger went down on a tile and is still down
  bool slideBeganOnLine = false;  // if true, tiles that the finger skips are selected, too
  bool isFound = false;
  Tween hint;

  void BuildTiles();
  void FitBoard();
  void AddTile(WordSearchBoard::Cell cell);
  void ShowLetters();
  Task<void> FindAndRemoveBadWords();
  Tile TileAt(WordSearchBoard::Cell cell) const;
  void WidenTouchAreas();  // once a row or column has been started, makes it easier to slide along

  void Press(const Tile& tile);
  bool StartOrExtendLine(const Tile& tile);
  void ExtendLineTo(const Tile& tile);
  void SelectSkippedTiles(const Tile& tile);
  bool IsInLine(const Tile& tile) const;
  bool ContinuesLine(const Tile& tile) const;
  bool IsLineLongEnough() const;
  void ActivateTileIfValid(const Tile& tile);
  void DeactivateLastTile();
  void DisableButtons();
  void MarkAnswerCorrect();
  void SizeAndPositionCorrectWordBorder();
};
