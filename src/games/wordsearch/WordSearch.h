// The word search: the child sees a picture and draws a straight line over its word. Every fifth word earns a star.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Groups.h"
#include "games/words/WordGamePanel.h"
#include "games/words/WordSearchWords.h"
#include "games/wordsearch/WordSearchGrid.h"
#include "state/document/StateSection.h"

class WordSearch;

class WordSearchTile : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesPointerUp {
 public:
  Ref<Text> tileLabel;
  Ref<Image> tileBackground;

  Ref<WordSearch> wordSearch;
  wordgames::Cell cell;

  void SetSelected(bool selected);

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(tileLabel, tileBackground)
};

class WordSearchGameOver : public WordGamePanel {
 protected:
  TrackingNames NamesForTracking() const override { return {"word_search", "WORDSEARCHSTARS"}; }
  std::string ResultSentence() const override;
  void UpdateRecords() override;
};

class WordSearch : public TimedWordGame {
 public:
  static constexpr int timerTime = 60;
  static constexpr StateSection recordSection = "english";  // of the child's document

  Ref<AudioSource> correctWordSound, gameOverSound, hintSound, starEarnedSound, timerSound, tileSound;
  Ref<WordSearchWords> wordSearchWords;
  Ref<View> wordSearchView;
  Ref<Grid> boardGridLayout;
  Ref<SceneObject> correctWordBorder;
  Ref<WordSearchTile> tileTemplate;
  Ref<Button> refreshButton;
  Ref<Text> wordsFoundText;
  Ref<Image> currentWordImage;
  Ref<WordSearchGameOver> gameOver;

  WordSearchGrid grid;
  std::vector<Ref<WordSearchTile>> board;        // row by row
  std::vector<Ref<WordSearchTile>> activeTiles;  // the selection, a straight line
  std::string wordToFind;
  int wordsFound = 0;

  void SetUpGame(std::string mode) override;
  void ShowGameOver(bool pauseGame) override;
  void KeepPlaying() override { paused = false; }
  void HintButtonOnClick(Ref<SceneObject> hintButton);
  void RefreshButtonOnClick();
  Ref<WordSearchTile> TileOfLetter(int letter) const;

  void BeginSelection(const Ref<WordSearchTile>& tile, Vec2 finger);
  void UpdateSelection(Vec2 finger);
  void EndSelection();

  void Awake() override;

  FIELDS(correctWordSound, gameOverSound, hintSound, starEarnedSound, timerSound, tileSound, wordSearchWords,
         wordSearchView, boardGridLayout, correctWordBorder, tileTemplate, refreshButton, wordsFoundText,
         currentWordImage, gameOver)
  ACTIONS(HintButtonOnClick, RefreshButtonOnClick)

 private:
  bool activeHint = false;
  int refreshes = 3;
  Vec2 lastFinger;
  Tween hint;
  Routine changingWord;

  void SaveRecords() override { gameOver->SaveRecords(wordsFound); }
  void GetNewWord();
  Task<void> SetUpBoard();
  void DealTiles();
  void SizeAndPositionCorrectWordBorder();
  void ActivateTileIfValid(const Ref<WordSearchTile>& tile);
  bool ContinuesSelection(const WordSearchTile& tile) const;
  void DeactivateAllTiles();
  void CheckWord(const std::string& currentWord);
  Routine ChangeWord(float delay);
};
