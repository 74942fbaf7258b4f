#include "games/challenge/SixtySecondChallenge.h"

#include <algorithm>

#include "engine/values/Clock.h"
#include "engine/values/Random.h"
#include "games/challenge/SixtySecondChallengeResults.h"
#include "games/shared/StopPopup.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/ChallengeResult.h"
#include "state/progress/StreakManager.h"

COMPONENT(SixtySecondChallenge)

void SixtySecondChallenge::Awake() {
  fuseInitialPositions.clear();
  for (auto& fuse : fuses) fuseInitialPositions.push_back(fuse->LocalPosition());
  for (size_t i = 0; i < bombs.size(); ++i)
    bombs[i]->onClick.Add(this, [this, i] { BombSelected(i == currentCorrectIndex); });
}

void SixtySecondChallenge::SetUpGame() {
  object->SetActive(true);
  introView->Hide();
  // Usually, the learning zone sets this when it loads a scene. But the drawer doesn't, and playing again doesn't load
  // the scene.
  SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();

  score = {};
  starCounter->ResetCounter();
  questions.clear();
  SetUpFuses();
  timeLeft = timerTime;
  sinceTick = 0;
  isRunning = true;
  UpdateTimer();
  LoadQuestion();
}

void SixtySecondChallenge::SetUpFuses() {
  using namespace StateKeys;
  const Decimal storedSeconds = CurrentStateManager::GetJsonPropertyAs(fuseLength, Decimal(defaultFuseTime));
  fuseTime = std::clamp(float(storedSeconds.ToDouble()), float(minFuseLength), float(maxFuseLength));

  const float ropeLength = fuseInitialPositions.front().y - bombs.front()->object->LocalPosition().y;
  fuseDistance = ropeLength / fuseTime;
}

// --- The clock

void SixtySecondChallenge::Update() {
  if (!isRunning || gamePaused || gameRestarted) return;
  sinceTick += Clock::DeltaTime();
  if (sinceTick < 1) return;

  sinceTick = 0;
  --timeLeft;
  UpdateTimer();
  tickSound->Play();
  if (timeLeft <= 0) EndGame();
}

void SixtySecondChallenge::UpdateTimer() {
  timerText->SetText(std::to_string(timeLeft));
  timerRing->SetFill(float(timeLeft) / timerTime);
}

// --- A question

void SixtySecondChallenge::StopQuestion() {
  nextStep.Stop();
  bombsAreSetUp = false;
}

void SixtySecondChallenge::SetBombsVisible(bool shown) {
  for (auto& bomb : bombs) bomb->object->Parent()->SetActive(shown);
  for (auto& fuse : fuses) fuse->SetActive(shown);
}

void SixtySecondChallenge::LoadQuestion() {
  if (!isRunning) return;
  StopQuestion();
  Input::IgnoreSecondTap();  // a double tap would answer this question, too
  gamePaused = false;        // closing the quit dialog leads here

  if (questions.empty()) GenerateQuestions(100);
  const auto drawn = questions.begin() + Random::Whole(0, int(questions.size()));
  currentQuestion = *drawn;
  questions.erase(drawn);
  questionText->SetText(currentQuestion.text);

  SetBombsVisible(false);
  nextStep = TweenSequence(this).Wait(0.2f).Call(this, [this] { SetUpBombs(); });
}

void SixtySecondChallenge::SetUpBombs() {
  std::vector<int> answers = currentQuestion.answers;
  const int correctAnswer = answers.front();
  Random::Shuffle(answers);

  SetBombsVisible(true);
  for (size_t i = 0; i < bombs.size(); ++i) {
    SceneObject& bomb = *bombs[i]->object;
    bomb.GetInSubtree<Text>()->SetText(std::to_string(answers.at(i)));
    if (answers[i] == correctAnswer) currentCorrectIndex = i;
    bomb.SetScale(0.8f);
    Tweens::ScaleTo(bomb, 1, 0.15f).With(Ease::OutBack);
  }
  ResetFuses();
  bombsAreSetUp = true;
  FuseCountdown();
}

void SixtySecondChallenge::ResetFuses() {
  for (size_t i = 0; i < fuses.size(); ++i) {
    Tweens::StopTweensOf(*fuses[i]);
    fuses[i]->SetLocalPosition(fuseInitialPositions[i]);
  }
}

void SixtySecondChallenge::FuseCountdown() {
  const auto moveSparks = [this] {
    for (auto& fuse : fuses) Tweens::MoveLocalYTo(*fuse, fuse->LocalPosition().y - fuseDistance, 0.2f);
  };
  TweenSequence countdown(this);
  for (float secondsLeft = fuseTime; secondsLeft > 0; --secondsLeft) countdown.Wait(1).Call(this, moveSparks);
  nextStep = countdown.Call(this, [this] { BombSelected(/*isCorrect=*/false); });
}

// Each rope ends at its spark.
void SixtySecondChallenge::LateUpdate() {
  for (size_t i = 0; i < ropes.size(); ++i) {
    const float height = fuses.at(i)->LocalPosition().y - ropes[i]->LocalPosition().y;
    ropes[i]->SetHeight(std::max(0.f, height));
  }
}

void SixtySecondChallenge::BombSelected(bool isCorrect) {
  if (!bombsAreSetUp) return;
  CountAnswer(isCorrect);
  if (!isCorrect) return ExplodeBombs();

  correctSound->Play();
  const bool earnsStar = score.totalAnswersCorrect % ChallengeResult::answersPerStar == 0;
  if (earnsStar) {
    ++score.starsEarned;
    starEarnedSound->Play();
  }
  starCounter->UpdateCounter(score.starsEarned, score.totalAnswersCorrect);
  LoadQuestion();
}

// Counts the answer in total, and for both numbers of the question.
void SixtySecondChallenge::CountAnswer(bool isCorrect) {
  ++score.totalQuestionsAnswered;
  if (isCorrect) ++score.totalAnswersCorrect;
  for (int number : currentQuestion.numbers) {
    const size_t index = size_t(number - 1);
    ++score.questionsAnswered.at(index);
    if (isCorrect) ++score.answersCorrect.at(index);
  }
}

void SixtySecondChallenge::ExplodeBombs() {
  StopQuestion();
  for (auto& bomb : bombs) {
    Ref<Image> bang = Duplicate(explosionTemplate);
    bang->object->SetPosition(bomb->object->GetInSubtree<Text>(/*includeInactive=*/true)->object->Position());
    bang->object->SetRotation(float(Random::Whole(0, 360)));
    Tweens::ScaleTo(*bang->object, 1.4f, 0.4f);
    Tweens::FadeTo(*bang, 0, 0.9f).With(Ease::InQuad).Then(this, [bang] { Destroy(bang->object); });
  }

  SetBombsVisible(false);
  explosionSound->Play();
  nextStep = TweenSequence(this).Wait(1).Call(this, [this] { LoadQuestion(); });
}

// --- Pausing and ending

void SixtySecondChallenge::Pause() {
  if (!isRunning) return;
  StopQuestion();
  gamePaused = true;
  Games::ShowStopPopup(*quitModal, Terms::titleQuitGame(), Terms::messageYouWontBeAbleToCollectTheStarsYouveEarned(),
                       /*collectsStars=*/false, {this, [this] { Quit(); }}, {this, [this] { LoadQuestion(); }});
}

// Called when the app goes to the background, or comes back. Drops the current question, so that children can't work it
// out in the meantime.
void SixtySecondChallenge::SetPauseState(bool paused) {
  const bool hasChanged = paused != gameRestarted;
  if (!isRunning || !hasChanged) return;

  gameRestarted = paused;
  playField->SetActive(!paused);
  if (paused) StopQuestion();
  else if (!gamePaused) ExplodeBombs();  // if the quit dialog is open, closing it loads the next question
}

void SixtySecondChallenge::Quit() {
  isRunning = false;
  StopQuestion();
  SceneParameters::LoadScene("MainMenu");
}

void SixtySecondChallenge::EndGame() {
  isRunning = false;
  StopQuestion();
  Input::IgnorePressesFor(1);  // the child may still be tapping where the buttons appear now
  resultsView->Show();
  resultsView->object->Get<SixtySecondChallengeResults>()->UpdateResults(score);
  TweenSequence(this).Wait(0.3f).Call(this, [this] { object->SetActive(false); });  // by then, the results cover it
}
