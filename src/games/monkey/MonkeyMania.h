// The monkey game. A right answer moves the monkey one step up the palm tree. A wrong one, or the falling coconut,
// moves it one step down.
#pragma once

#include <string>
#include <vector>

#include "engine/animation/PictureSequence.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/RigidBody.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/View.h"
#include "games/shared/ConfettiOverlay.h"
#include "games/shared/GameVisit.h"
#include "games/sums/NumberGameIntro.h"
#include "games/sums/Sums.h"
#include "ui/dialogs/ChoiceModal.h"

class MonkeyMania : public Component {
 public:
  static constexpr int minimumLevelRequiredForHighScore = 4;
  static constexpr int firstStep = 5, topStep = 10, starsInGroup = 15;
  static constexpr float stepHeight = 80;

  Ref<AudioSource> correctSound, incorrectSound, climbSound;
  Ref<SceneObject> starTemplate, completedStarGroup, starGroup;
  Ref<Button> homeButton;
  std::vector<Ref<Button>> mcButtons;
  Ref<Text> highestLevelLabel, levelLabel, questionLabel;
  Ref<RigidBody> coconut;
  Ref<PictureSequence> monkey;
  Ref<ChoiceModal> choiceModal;
  Ref<ConfettiOverlay> confettiOverlay;
  Ref<TargetGauge> starModal;
  Ref<View> intro;

  std::string operation = Sums::plus;
  int level = 1, highestLevel = 1, monkeyStep = firstStep;
  int starsEarned = 0, tempStarsEarned = 0;  // in this visit, and in the current row of slots
  MonkeyData levelData;
  bool highScoreBeaten = false;  // the child has been told about a new record in this visit
  bool timerEnabled = true;
  float maxTime = 7;
  std::string currentAnswer;

  void StartGame();
  void GenerateQuestion();
  void StepUp();
  void StepDown();
  void AnimateStep();
  void SetLevel(int newLevel);
  void HomePressed();
  void OnCoconutHit();
  void ShowQuitPopup(const std::string& title, const std::string& message, bool starGroupCompleted = false);
  void PauseGame();
  Task<void> SaveProgress();  // ends the visit: shows its stars, and goes to the games menu
  void ResetCompletedStarGroup();

  void Awake() override;

  FIELDS(correctSound, incorrectSound, climbSound, starTemplate, completedStarGroup, starGroup, homeButton, mcButtons,
         highestLevelLabel, levelLabel, questionLabel, coconut, monkey, choiceModal, confettiOverlay, starModal, intro)
  ACTIONS(StartGame, HomePressed, OnCoconutHit)

 private:
  GameVisit visit;
  Vec2 monkeyPosition;    // at step 0
  bool collided = false;  // the coconut has hit the monkey, or no longer counts
  bool isLeaving = false;
  Tween coconutTimer, nextQuestion, climbing;

  void Answer(const Button& button);
  void ScheduleQuestion(float seconds);
  void DropFromFootOfTree();
  void ShowChoices(int answer);
  void ClearChoices();
  void ResetCoconut();
  void StartCoconutTimer();
  void EarnStar(int completedLevel);
  void SaveStarAndLevel();
  void FlyStarToSlot();
};

class MonkeyManiaIntro : public SumsIntro {
 public:
  Ref<MonkeyMania> game;
  Ref<Text> progressText;

  FIELDS(game, progressText)

 protected:
  void OnOperationChosen(const std::string& sign) override;
};
