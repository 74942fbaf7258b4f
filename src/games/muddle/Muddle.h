// Muddle: the child slides from letter to neighbouring letter to make words. Every five points earn a star.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "games/muddle/MuddleBoard.h"
#include "games/words/WordGamePanel.h"
#include "state/document/StateSection.h"

class Muddle;

class MuddleTile : public Component,
                   public HandlesPointerClick,
                   public HandlesBeginDrag,
                   public HandlesDrag,
                   public HandlesEndDrag {
 public:
  Ref<SceneObject> look, border;
  Ref<Image> tileBackground;
  Ref<Text> tileLabel;

  Ref<Muddle> muddle;
  wordgames::Cell cell;

  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(look, border, tileBackground, tileLabel)
};

class MuddleAudio : public Component {
 public:
  Ref<AudioSource> boardShuffleSound, correctWordSound, gameOverSound, hintSound, starEarnedSound, timerSound;
  Ref<AudioSource> incorrectWordSound;
  std::vector<Ref<AudioSource>> tileSounds;  // the pitch rises with the length of the word

  FIELDS(boardShuffleSound, correctWordSound, gameOverSound, hintSound, starEarnedSound, timerSound, incorrectWordSound,
         tileSounds)
};

class MuddleGameOver : public WordGamePanel {
 public:
  int points = 0;

  void SetBoardCompleteDisplay();

 protected:
  TrackingNames NamesForTracking() const override { return {"muddle", "MUDDLEHIGHSCORE"}; }
  std::string ResultSentence() const override;
  void UpdateRecords() override;
};

class Muddle : public TimedWordGame {
 public:
  static constexpr int timerTime = 120;
  static constexpr double secondsPerLetter = 0.1;         // while the board is dealt
  static constexpr StateSection recordSection = "spell";  // of the child's document

  Ref<MuddleAudio> muddleAudio;
  Ref<MuddleGameOver> gameOver;
  Ref<View> muddleView;
  Ref<MuddleTile> tileTemplate;
  Ref<Line> traceLine;
  Ref<Image> wordCorrectIcon, wordIncorrectIcon, wordAlreadyFoundIcon;
  Ref<Text> introDescription, currentWordText, currentHintText, pointsText, wordsText, highestScoreText;
  Ref<Text> foundWordTemplate;
  Ref<Button> reshuffleButton;

  int minWordLength = 3, points = 0;
  MuddleBoard letters;
  std::vector<Ref<MuddleTile>> board;  // row by row
  WordSet WordsFoundBySolver, wordsFoundByPlayer;
  std::string currentWord, CurrentHint;

  void SetUpGame(std::string mode) override;
  void ShowGameOver(bool pauseGame) override;
  void KeepPlaying() override;
  void HintButtonOnClick(Ref<SceneObject> hintButton);
  void ReshuffleButtonOnClick();
  bool WordIsValid() const;
  bool BoardIsComplete() const;
  static int GetPointsForWord(const std::string& word);

  // --- MuddleTrace.cpp
  void BeginTrace(const Ref<MuddleTile>& tile, Vec2 finger);
  void UpdateTrace(Vec2 finger);
  void EndTrace();

  void Awake() override;

  FIELDS(muddleAudio, gameOver, muddleView, tileTemplate, traceLine, wordCorrectIcon, wordIncorrectIcon,
         wordAlreadyFoundIcon, introDescription, currentWordText, currentHintText, pointsText, wordsText,
         highestScoreText, foundWordTemplate, reshuffleButton)
  ACTIONS(HintButtonOnClick, ReshuffleButtonOnClick)

 private:
  std::vector<Ref<MuddleTile>> activeTiles;  // the trace
  std::vector<Ref<Text>> wordsFound;         // the lines in the list of words
  WordSet HintsUsed;
  int totalWordsFound = 0;  // on the earlier boards of this game
  int reshuffles = 0;       // that are left
  bool dictionariesLoaded = false, isDealingLetters = false;
  Vec2 lastFinger;
  Tween showIcon;
  Routine settingUpBoard;

  Task<void> LoadDictionaries();
  void CreateBoard();
  Routine SetUpBoard();
  void Reshuffle();  // also deals the next board once this one is complete; both use up a reshuffle
  std::string LongestMissingWord() const;
  void SetHint(const std::string& word);
  int WordsFoundInGame() const { return totalWordsFound + int(wordsFoundByPlayer.Size()); }
  void ResetScore();
  void UpdateScore();
  void SaveRecords() override;
  void CheckWord();
  void WordCorrect();
  void ListWord(int pointsForWord);
  void ShowIcon(const Ref<Image>& icon);  // for a moment; then the child can trace the next word
  void ResetCurrentWord();                // also lets the child trace again, if the board is ready

  bool MoveTraceTo(const Ref<MuddleTile>& tile);  // returns false if the tile changes nothing
  void ReadCurrentWord();                         // from the trace
  void RedrawTrace();
  void PlayNote(size_t lengthBefore);
  void DeactivateAllTiles();
};
