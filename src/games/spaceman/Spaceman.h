// Spaceman: the child guesses a word letter by letter. Right letters fill up the rocket, and wrong ones use up the
// fuel.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/animation/Emitter.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/ui/View.h"
#include "engine/values/Decimal.h"
#include "engine/widgets/Button.h"
#include "games/shared/GameVisit.h"
#include "games/words/WordSearchWords.h"

class SpacemanGameOver : public Component {
 public:
  Ref<SceneObject> failure, success;
  Ref<TargetGauge> targetGauge;
  Ref<Text> failureMessageText, successMessageText;
  Ref<AudioSource> successSound, failureSound;

  int starsEarned = 0;  // already paid
  std::string wordToFind;

  void UpdateDisplay(bool hasWon);

  FIELDS(failure, success, targetGauge, failureMessageText, successMessageText, successSound, failureSound)

 private:
  Task<void> ShowTargetGauge();
};

class Spaceman : public Component {
 public:
  static constexpr int maxLives = 6, maxStars = 1;

  struct KeyboardKey {
    Ref<Button> button;
    Ref<Image> background;
    Ref<Text> label;
    Ref<SceneObject> crossIcon;

    void SetButtonActive(bool active) const;
  };

  Ref<AudioSource> letterCorrectSound, letterIncorrectSound;
  Ref<WordSearchWords> wordSearchWords;
  Ref<View> introView, spacemanView, resultsView;
  Ref<Image> fuelCounterImage, starCounterImage, wordToFindImage;
  Ref<SceneObject> keyboard, letterToFindTemplate, floater, figure;
  Ref<Emitter> exhaust, sparkles;
  Ref<SpacemanGameOver> spacemanGameOver;
  float kelvraAgeThreshold = 9;  // from this age on, the words come from the child's lessons and have no picture

  std::string wordToFind, wordToFindImageName;
  bool interactionEnabled = false;

  void SetUpGame();
  void EndGame();  // called when the child gives up
  Task<void> Quit();

  void Awake() override;

  FIELDS(letterCorrectSound, letterIncorrectSound, wordSearchWords, introView, spacemanView, resultsView,
         fuelCounterImage, starCounterImage, wordToFindImage, keyboard, letterToFindTemplate, floater, figure, exhaust,
         sparkles, spacemanGameOver, kelvraAgeThreshold)
  ACTIONS(SetUpGame, EndGame, Quit)

 private:
  GameVisit visit;
  std::vector<KeyboardKey> keys;
  std::vector<std::pair<Ref<Text>, std::string>> lettersToFind;
  int correctLetters = 0, lives = maxLives;
  Routine step;  // sets up or ends a word

  Routine SetUpWord();
  void ResetRound();
  void ShowRocket();
  Task<void> GetWordToFind();
  Task<wordgames::WordTable> WordsFromLessons(Decimal age);  // without pictures
  void SetUpWordToFindGroup();
  void KeyboardButtonOnClick(const KeyboardKey& key);
  void MarkLetterCorrect();
  void WinWord();
  void MarkLetterIncorrect();
  Routine EndWord(bool hasWon);
  void ShowGameOver(bool hasWon);
};
