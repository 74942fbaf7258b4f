#include "games/monkey/MonkeyMania.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"
#include "games/shared/StopPopup.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/RecordManager.h"

COMPONENT(MonkeyMania)
COMPONENT(MonkeyManiaIntro)

static std::string BestMonkeyLevelKey(const std::string& operation) {
  return "monkeyGame" + operation + "HighestLevel";
}

static int StoredBestMonkeyLevel(const std::string& operation) {
  return CurrentStateManager::GetJsonProperty(BestMonkeyLevelKey(operation), productSection, 1);
}

void MonkeyManiaIntro::OnOperationChosen(const std::string& sign) {
  const int bestLevel = StoredBestMonkeyLevel(sign);
  game->level = std::max(1, bestLevel / 3);  // each visit starts with easier sums
  game->highestLevel = std::max(1, bestLevel);
  game->operation = sign;
  progressText->SetText(Format(Terms::bestLevelOnOperand(), game->highestLevel));
}

void MonkeyMania::Awake() {
  monkeyPosition = monkey->object->LocalPosition();
  for (Ref<Button> button : mcButtons) button->onClick.Add(this, [this, button] { Answer(*button); });
}

void MonkeyMania::StartGame() {
  levelData = MonkeyData::Load("MonkeyMania");
  const bool hasSums = levelData.RangeOf(level, operation).has_value();
  if (!hasSums) return Log::Error("The monkey game has no sums for level {}", level);

  object->SetActive(true);
  intro->Hide();
  SetLevel(level);
  monkeyStep = firstStep;
  starsEarned = 0;
  monkey->object->SetLocalPosition(monkeyPosition + Vec2(0, stepHeight * firstStep));

  timerEnabled = CurrentStateManager::GetJsonProperty(StateKeys::monkeyManiaTimerEnabled, true);
  maxTime = float(CurrentStateManager::GetJsonProperty(StateKeys::monkeyManiaTime, StateKeys::defaultMonkeyManiaTime));
  visit.Begin();
  GenerateQuestion();
}

// --- Questions

void MonkeyMania::GenerateQuestion() {
  nextQuestion.Stop();
  const std::optional<Sums::Sum> sum = Sums::GenerateSum(levelData, level, operation);
  if (!sum) return Log::Error("The monkey game has no sums for level {}", level);

  questionLabel->SetText(sum->question);
  currentAnswer = std::to_string(sum->answer);
  ShowChoices(sum->answer);
  DropFromFootOfTree();
  ResetCoconut();
}

void MonkeyMania::ScheduleQuestion(float seconds) {
  nextQuestion.Stop();
  nextQuestion = TweenSequence(this).Wait(seconds).Call(this, [this] { GenerateQuestion(); });
}

void MonkeyMania::ShowChoices(int answer) {
  std::vector<int> choices = {answer};
  while (choices.size() < mcButtons.size()) {
    const int wrongAnswer = std::max(answer + Random::Whole(-10, 11), 0);
    if (std::ranges::count(choices, wrongAnswer) == 0) choices.push_back(wrongAnswer);
  }
  Random::Shuffle(choices);

  for (size_t i = 0; i < mcButtons.size(); ++i) {
    mcButtons[i]->object->GetInSubtree<Text>()->SetText(std::to_string(choices[i]));
    mcButtons[i]->SetPressable(true);
  }
}

void MonkeyMania::ClearChoices() {
  for (auto& button : mcButtons) {
    button->object->GetInSubtree<Text>()->SetText("");
    button->SetPressable(false);
  }
}

void MonkeyMania::Answer(const Button& button) {
  coconutTimer.Stop();
  collided = true;  // if the coconut is already falling, it no longer counts for this question
  const bool isCorrect = button.object->GetInSubtree<Text>()->GetText() == currentAnswer;
  questionLabel->SetText(questionLabel->GetText() + " " + currentAnswer);
  ClearChoices();
  ScheduleQuestion(0.5f);  // cancelled if the step opens a dialog

  if (isCorrect) return StepUp();
  incorrectSound->Play();
  StepDown();
}

// --- The coconut

void MonkeyMania::ResetCoconut() {
  coconutTimer.Stop();
  coconut->body = BodyKind::Static;
  coconut->Halt();
  coconut->object->SetLocalPosition({});
  coconut->object->SetRotation(0);
  collided = false;
  StartCoconutTimer();
}

// The coconut wobbles three times as a warning, and then falls. Without the time limit, it only wobbles.
void MonkeyMania::StartCoconutTimer() {
  SceneObject& nut = *coconut->object;
  TweenSequence timer(this);
  const auto wobble = [&](float after, float degrees, float length) {  // times are fractions of maxTime
    timer.Wait(after * maxTime);
    timer.Append(Tweens::RotateTo(nut, degrees, length * maxTime));
    timer.Append(Tweens::RotateTo(nut, 0, length * maxTime));
  };
  if (timerEnabled) {
    wobble(0.4f, 4, 0.02f);
    wobble(0.15f, 4, 0.01f);
    wobble(0.1f, 8, 0.01f);
    timer.Wait(0.25f * maxTime).Call(this, [this] { coconut->body = BodyKind::Dynamic; });
  } else {
    wobble(0.2f, 4, 0.01f);
    timer.Loop(-1);
  }
  coconutTimer = timer;
}

void MonkeyMania::OnCoconutHit() {
  coconut->SetVelocity({-6, 6});  // otherwise, the coconut would stay on the monkey's head
  coconut->SetSpin(240);
  if (collided) return;
  collided = true;

  // The next question puts the coconut back, so give it time to fall first. From high up, that takes longer.
  const float secondsToFall = monkeyStep < 7 ? 1 : 2;
  coconut->object->Get<AudioSource>()->Play();
  ScheduleQuestion(secondsToFall);
  StepDown();
}

// --- Climbing

void MonkeyMania::StepUp() {
  climbSound->Play();
  ++monkeyStep;
  const bool isAtTop = monkeyStep >= topStep;
  if (isAtTop) {
    EarnStar(/*completedLevel=*/level);
    monkeyStep = firstStep;
    SetLevel(level + 1);
    SaveStarAndLevel();
  }
  AnimateStep();
}

void MonkeyMania::StepDown() {
  --monkeyStep;
  if (level == 1) {
    monkeyStep = std::max(monkeyStep, 1);  // there is no lower level to drop to
  } else if (monkeyStep < 0) {
    monkeyStep = firstStep;
    SetLevel(level - 1);
  }
  AnimateStep();
}

// At the foot of the tree, the monkey drops to the previous level straight away. Without the time limit, the child has
// one more question to prevent that.
void MonkeyMania::DropFromFootOfTree() {
  const bool isAtFoot = monkeyStep == 0;
  if (timerEnabled && isAtFoot && level > 1) StepDown();
}

void MonkeyMania::AnimateStep() {
  monkey->Play("Climb");
  climbing.Stop();
  const float y = monkeyPosition.y + stepHeight * float(monkeyStep);
  climbing = Tweens::MoveLocalYTo(*monkey->object, y, 0.26f).Then(this, [this] { monkey->Play("Wait"); });
}

void MonkeyMania::SetLevel(int newLevel) {
  level = std::max(newLevel, 1);
  highestLevel = std::max(highestLevel, level);
  levelLabel->SetText(fmt::format("{}: <b>{}</b>", Terms::level(), level));
  highestLevelLabel->SetText(fmt::format("{}: <b>{}</b>", Terms::highestLevel(), highestLevel));
}

// --- Stars

void MonkeyMania::EarnStar(int completedLevel) {
  ++starsEarned;
  ++tempStarsEarned;
  FlyStarToSlot();
  correctSound->Play();

  const bool isGroupComplete = tempStarsEarned >= starsInGroup;
  const int levelToBeat = std::max(highestLevel, minimumLevelRequiredForHighScore);
  const bool isNewRecord = !highScoreBeaten && completedLevel == levelToBeat;
  if (isGroupComplete) {
    confettiOverlay->object->SetActive(true);
    ShowQuitPopup(Format(Terms::titleYouveEarnedStars(), starsEarned), Terms::messageQuitAndCollectYourStars(),
                  /*starGroupCompleted=*/true);
  } else if (isNewRecord) {
    highScoreBeaten = true;
    ShowQuitPopup(Terms::titleYouveBeatenYourRecord(), Format(Terms::messageYourNewBestLevel(), completedLevel + 1));
  }
}

// Saves the star and the level straight away, so that the child keeps them even if they close the app. Collecting the
// stars is only a celebration.
void MonkeyMania::SaveStarAndLevel() {
  const int bestLevel = std::max(highestLevel, StoredBestMonkeyLevel(operation));
  CurrentStateManager::SetJsonProperty(BestMonkeyLevelKey(operation), bestLevel, productSection);
  RecordManager::UpdateRecord("monkeyGameLevel", bestLevel, /*alwaysUpdate=*/false, "maths");
  GameVisit::AwardOneStar();
}

void MonkeyMania::FlyStarToSlot() {
  const Ref<SceneObject> star = Duplicate(*starTemplate);
  const Ref<SceneObject> slot = starGroup->Child(size_t(tempStarsEarned - 1));
  star->SetAsLastSibling();
  Tweens::RotateBy(*star, 720, 0.5f);
  Tweens::MoveLocalTo(*star, slot->ConvertPointTo(*completedStarGroup, {}), 0.5f);
  Tweens::ScaleTo(*star, 0.6f, 0.6f);

  // Hide the template while its copy flies, so that the star itself seems to move.
  starTemplate->SetActive(false);
  TweenSequence(this).Wait(0.5f).Call(this, [this] { starTemplate->SetActive(true); });
}

void MonkeyMania::ResetCompletedStarGroup() {
  tempStarsEarned = 0;
  for (auto& star : completedStarGroup->Children()) {
    if (star != starTemplate) Destroy(star);
  }
}

// --- Dialogs and leaving

void MonkeyMania::HomePressed() {
  if (starsEarned == 0) return ShowQuitPopup(Terms::titleQuitGame(), Terms::messageAreYouSureYouWantToQuit());

  const std::string title =
      starsEarned == 1 ? Terms::titleYouveEarned1Star() : Format(Terms::titleYouveEarnedStars(), starsEarned);
  ShowQuitPopup(title, Terms::messageQuitAndCollectYourStars());
}

void MonkeyMania::ShowQuitPopup(const std::string& title, const std::string& message, bool starGroupCompleted) {
  PauseGame();
  const auto keepPlaying = [this, starGroupCompleted] {
    if (isLeaving) return;
    GenerateQuestion();
    if (starGroupCompleted) ResetCompletedStarGroup();
  };
  const bool collectsStars = starsEarned > 0;
  Games::ShowStopPopup(*choiceModal, title, message, collectsStars, {this, [this] { SaveProgress(); }},
                       {this, keepPlaying});
}

void MonkeyMania::PauseGame() {
  nextQuestion.Stop();
  coconutTimer.Stop();
  coconut->body = BodyKind::Static;
  ClearChoices();
}

Task<void> MonkeyMania::SaveProgress() {
  if (isLeaving) co_return;
  isLeaving = true;
  homeButton->SetPressable(false);

  visit.LogTime("monkey_mania");
  if (starsEarned > 0) {
    visit.RecordTime();
    co_await GameVisit::AnimateAwardedStars(starModal, starsEarned);
  }
  co_await BadgeManager::UpdateBadgeProgress("MONKEYMANIALEVEL");  // the last visit may have been cut off before this
  GameVisit::LoadGamesMenu();
}
