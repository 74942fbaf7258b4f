// The cake game and the bomb game: the answers to six sums are on six objects with burning fuses. Every timer is a
// tween on or below the game's object, so that all of them can be paused or sped up together.
#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/View.h"
#include "games/shared/GameVisit.h"
#include "games/sums/NumberGameIntro.h"
#include "games/sums/Sums.h"
#include "ui/dialogs/ChoiceModal.h"

class Explosive : public Component {
 public:
  Ref<Button> button;
  Ref<Group> canvasGroup;
  Ref<SceneObject> flame, fuseRect, puff;
  Ref<Text> label;
  Tween fuseAnimation;

  void Light(int answer, float seconds);
  bool IsBurning() const { return button->IsPressable(); }
  void Extinguish();
  void SetPaused(bool paused);  // also hides the answer, so that nobody can work out the sums while the game is paused
  void OnPress();

  FIELDS(button, canvasGroup, flame, fuseRect, puff, label)
  ACTIONS(OnPress)
};

class ExplosionGame : public Component {
 public:
  static constexpr size_t totalAnswers = 6;

  Ref<AudioSource> correctSound, fizzleSound, incorrectSound, tickSound, tockSound;
  std::vector<Ref<AudioSource>> explosionSounds;
  Ref<SceneObject> positionBounds, confetti;
  std::vector<Ref<Image>> explosionTemplates;
  std::vector<Ref<Explosive>> explosiveTemplates;
  std::vector<Ref<SceneObject>> explosiveAreas;
  Ref<Text> levelLabel, questionLabel;
  Ref<ChoiceModal> choiceModal;
  Ref<TargetGauge> targetGauge;
  Ref<View> intro;
  std::string gameType = "cake";  // or "bomb"

  std::string operation = Sums::plus;
  int level = 1, highestLevel = 1;
  ExplosiveData levelData;
  std::vector<std::string> Questions, Answers;
  size_t currentIndex = 0;
  std::vector<Ref<Explosive>> Explosives;
  Tween Timeout;
  float TimeScale = 1;  // each wrong tap subtracts 0.25, which makes the fuses burn faster
  int MaxTime = 30;
  int StarsEarned = 0;

  std::string CurrentAnswer() const { return currentIndex < Answers.size() ? Answers[currentIndex] : ""; }

  void StartGame();
  void FetchLevelData();
  void GenerateDisplay();  // begins a round
  void GenerateQuestions();
  void MarkCorrect();
  void MarkIncorrect();
  void TimeOutAnswer();         // blows up the rest, and goes back by one level
  void SetLevel(int newLevel);  // also saves the highest level so far
  void Pause();
  void Resume();
  void ShowQuitPopup();
  Task<void> ExitGame();

  FIELDS(correctSound, fizzleSound, incorrectSound, tickSound, tockSound, explosionSounds, positionBounds, confetti,
         explosionTemplates, explosiveTemplates, explosiveAreas, levelLabel, questionLabel, choiceModal, targetGauge,
         intro, gameType)
  ACTIONS(StartGame, Pause, ShowQuitPopup)

 private:
  GameVisit visit;
  bool isLeaving = false;

  bool IsCakeGame() const { return gameType == "cake"; }
  void PlaceExplosives();
  void StartTimers();
  void StopTimers();
  void HideTargetGauge();
  void CompleteRound();
  void ContinueAfterStar();
  void PlayExplosion(const Explosive& explosive);
};

class ExplosionGameIntro : public SumsIntro {
 public:
  Ref<ExplosionGame> game;
  std::string gameType = "cake";

  FIELDS(game, gameType)

 protected:
  void OnOperationChosen(const std::string& sign) override;
};
