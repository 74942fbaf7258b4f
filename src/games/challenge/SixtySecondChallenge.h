// The times tables game. For one minute, the child taps the bombs with the right answers, before the sparks reach them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/scenes/Platform.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/View.h"
#include "engine/values/Json.h"
#include "games/shared/StarCounter.h"
#include "state/document/StateKeys.h"
#include "ui/dialogs/ChoiceModal.h"

class SixtySecondChallengeResults;

struct ChallengeScore {
  int starsEarned = 0, totalAnswersCorrect = 0, totalQuestionsAnswered = 0;
  // For each number from 1 to 12. A question such as 3 × 7 counts for both of its numbers.
  std::array<int, 12> questionsAnswered = {}, answersCorrect = {};
};

struct ChallengeQuestion {
  std::string text;  // "6 x 7 ="
  std::array<int, 2> numbers = {};
  std::vector<int> answers;  // one for each bomb, the right one first
};

class SixtySecondChallenge : public Component, public HandlesPause {
 public:
  static constexpr int defaultFuseTime = StateKeys::maxFuseLength, timerTime = 60;

  Ref<AudioSource> correctSound, explosionSound, starEarnedSound, tickSound;
  Ref<Image> explosionTemplate;
  std::vector<Ref<Button>> bombs;              // each has its own parent, which also contains its rope
  std::vector<Ref<SceneObject>> ropes, fuses;  // of the bombs, in the same order
  Ref<SceneObject> playField;
  Ref<ChoiceModal> quitModal;
  Ref<StarCounter> starCounter;
  Ref<Text> questionText, timerText;
  Ref<Image> timerRing;
  Ref<View> introView, resultsView;

  std::string gameMode = "Multiply";  // or "Divide"
  ChallengeScore score;
  std::vector<ChallengeQuestion> questions;  // that are still to come
  ChallengeQuestion currentQuestion;
  size_t currentCorrectIndex = 0;
  int timeLeft = 0;
  bool bombsAreSetUp = false;  // the child can answer
  bool gamePaused = false;     // while the quit dialog is open
  bool gameRestarted = false;  // despite its name, true while the app is in the background

  // --- ChallengeQuestions.cpp
  static std::vector<int> TablesToDrawFrom(const Json& timesTablesData);
  void GenerateQuestions(int count);
  std::vector<int> GenerateAnswers(int first, int second) const;

  void SetUpGame();
  void LoadQuestion();
  void BombSelected(bool isCorrect);  // also called if the fuses burn down, which counts as a wrong answer
  void Pause();
  void SetPauseState(bool paused);
  void Quit();
  void EndGame();

  void Awake() override;
  void Update() override;
  void LateUpdate() override;
  void OnPauseChanged(bool paused) override { SetPauseState(paused); }

  FIELDS(correctSound, explosionSound, starEarnedSound, tickSound, explosionTemplate, bombs, ropes, fuses, playField,
         quitModal, starCounter, questionText, timerText, timerRing, introView, resultsView)
  ACTIONS(SetUpGame, Pause)

 private:
  std::vector<Vec2> fuseInitialPositions;
  float fuseTime = defaultFuseTime;  // in seconds
  float fuseDistance = 0;            // how far a spark moves each second
  double sinceTick = 0;
  bool isRunning = false;
  Tween nextStep;  // the next event: the bombs appear, the fuses burn, or the smoke clears

  void SetUpFuses();
  void SetUpBombs();
  void ResetFuses();
  void FuseCountdown();
  void CountAnswer(bool isCorrect);
  void ExplodeBombs();
  void StopQuestion();
  void SetBombsVisible(bool shown);
  void UpdateTimer();
};
