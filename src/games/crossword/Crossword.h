// The crossword: the child reads the clues and drags letters from the tray into the cells. A hint costs a star.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/Groups.h"
#include "engine/ui/View.h"
#include "engine/widgets/Button.h"
#include "games/crossword/CrosswordPuzzle.h"
#include "games/crossword/CrosswordResults.h"
#include "games/crossword/CrosswordTile.h"
#include "games/shared/GameVisit.h"
#include "ui/dialogs/ChoiceModal.h"

class CrosswordWords : public Component {
 public:
  wordgames::WordTable words;  // clue and answer

  void LoadWords();
};

class Crossword : public Component {
 public:
  using WordInfo = CrosswordPuzzle::WordInfo;

  Ref<CrosswordWords> crosswordWords;
  Ref<View> introView, crosswordView, resultsView;
  Ref<CrosswordBoardSpace> boardSpaceTemplate;
  Ref<SceneObject> tileTemplate, cluesAcross, cluesDown, buyAHintPopup, cannotUseHintPopup, notSolvedMessage;
  Ref<Grid> boardLayoutGroup, tilesLayoutGroup;
  Ref<Text> clueTextTemplate, starsText;
  std::vector<Ref<Button>> hintButtons;
  Ref<CrosswordResults> crosswordResults;
  Ref<Emitter> smoke;
  Ref<AudioSource> poofSound, hintSound, solvedSound;
  Ref<ChoiceModal> quitModal;

  CrosswordPuzzle puzzle;
  std::vector<Ref<CrosswordBoardSpace>> board;  // row by row
  std::vector<Ref<CrosswordTile>> Tiles;        // in the tray's order
  bool interactionEnabled = false;
  int possibleStars = 0;
  std::u32string CurrentHint;  // while a hint is active, only letters of this answer can be dragged from the tray

  void SetUpGame();
  void CheckAnswers();
  void PlayPoofEffect(Vec2 canvasPosition);
  void HintButtonOnClick(Ref<SceneObject> hintButton);
  void BuyHint();
  void ConfirmQuit();
  Task<void> Quit();
  Ref<CrosswordBoardSpace> SpaceAt(wordgames::Cell cell) const;

  void Awake() override { crosswordWords->LoadWords(); }
  void LateUpdate() override;

  FIELDS(crosswordWords, introView, crosswordView, resultsView, boardSpaceTemplate, tileTemplate, cluesAcross,
         cluesDown, buyAHintPopup, cannotUseHintPopup, boardLayoutGroup, tilesLayoutGroup, clueTextTemplate, starsText,
         hintButtons, crosswordResults, smoke, poofSound, hintSound, solvedSound, notSolvedMessage, quitModal)
  ACTIONS(SetUpGame, HintButtonOnClick, BuyHint, ConfirmQuit, Quit)

 private:
  GameVisit visit;
  std::vector<Ref<Text>> clues;
  Ref<Button> chosenHintButton;
  Routine ending;

  void ClearBoard();
  void CheckWord(WordInfo& word);
  void CompletePuzzle();
  static bool IsOnBoard(const Ref<CrosswordTile>& tile) { return bool(tile->currentBoardSpace); }
  float CellSide() const;
  void DisplayCrossword(float side);
  void DisplayTiles(float side);
  void DisplayClues();
  Routine EndGame();

  // --- CrosswordHints.cpp
  void AddHints();
  int DrawPossibleStars();
  void PayForHint();
  void UpdatePossibleStars();
  std::u32string GetMissingLetters(const WordInfo& word) const;
  void ReturnWrongTilesToTray(const WordInfo& word);
  void HideLettersHint(const WordInfo& word, const std::u32string& missingLetters);
  void UpdateLettersHint(const WordInfo& word);
  void EnableOnlyLetters(std::u32string missingLetters);
  void ShowFirstLetterHint(const WordInfo& word, const std::u32string& missingLetters);
  Ref<CrosswordBoardSpace> FirstFreeSpace(const WordInfo& word) const;
  void FadeOtherClues(const WordInfo& word);
  void EndLettersHint();
};
