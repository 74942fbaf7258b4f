#include "games/monkey/MonkeyMania.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/RecordManager.h"

COMPONENT(MonkeyMania)
COMPONENT(MonkeyManiaIntro)

static std::string BestMonkeyLevelKey(const std::string& operation) {
  return "monkeyGame" + operation + "HighestLevel";
}

void MonkeyManiaIntro::OnOperationChosen(const std::string& sign) {
  const int best = CurrentStateManager::GetJsonProperty(BestMonkeyLevelKey(sign), "maths", 1);
  game->level = std::max(1, best / 3);
  game->highestLevel = std::max(1, best);
  game->operation = sign;
  progressText->SetText(Format(Terms::bestLevelOnOperand(), game->highestLevel));
}

void MonkeyMania::Awake() {
  monkeyPosition = monkey->object->LocalPosition();
  for (Ref<Button> button : mcButtons) button->onClick.Add(this, [this, button] { Answer(*button); });
}

void MonkeyMania::StartGame() {
  levelData = MonkeyData::Load("MonkeyMania");
  if (!levelData.RangeOf(level, operation)) return Log::Error("The monkey game has no sums for level {}", level);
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
  if (timerEnabled && monkeyStep == 0 && level > 1) StepDown();
  ResetCoconut();
}

void MonkeyMania::ScheduleQuestion(float seconds) {
  nextQuestion.Stop();
  nextQuestion = TweenSequence(this).Wait(seconds).Call(this, [this] { GenerateQuestion(); });
}

void MonkeyMania::ShowChoices(int answer) {
  std::vector<int> choices = {answer};
  while (choices.size() < mcButtons.size()) {
    const int other = std::max(answer + Random::Whole(-10, 11), 0);
    if (std::ranges::count(choices, other) == 0) choices.push_back(other);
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
  collided = true;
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
  SceneObject& nut = *coconut->object;
  coconutTimer.Stop();
  coconut->body = BodyKind::Static;
  coconut->Halt();
  nut.SetLocalPosition({});
  nut.SetRotation(0);
  collided = false;

  TweenSequence timer(this);
  auto wobble = [&](float after, float degrees, float length) {  // times are fractions of maxTime
    timer.Wait(after * maxTime)
        .Append(Tweens::RotateTo(nut, degrees, length * maxTime))
        .Append(Tweens::RotateTo(nut, 0, length * maxTime));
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
  if (std::exchange(collided, true)) return;
  coconut->object->Get<AudioSource>()->Play();
  ScheduleQuestion(monkeyStep < 7 ? 1 : 2);
  StepDown();
}

// --- Climbing

void MonkeyMania::StepUp() {
  climbSound->Play();
  if (++monkeyStep >= topStep) {
    EarnStar();
    monkeyStep = firstStep;
    SetLevel(level + 1);
    SaveStarAndLevel();
  }
  AnimateStep();
}

void MonkeyMania::StepDown() {
  --monkeyStep;
  if (level == 1) {
    monkeyStep = std::max(monkeyStep, 1);
  } else if (monkeyStep < 0) {
    monkeyStep = firstStep;
    SetLevel(level - 1);
  }
  AnimateStep();
}

void MonkeyMania::AnimateStep() {
  monkey->Play("Climb");
  climbing.Stop();
  climbing = Tweens::MoveLocalYTo(*monkey->object, monkeyPosition.y + stepHeight * float(monkeyStep), 0.26f)
                 .Then(this, [this] { monkey->Play("Wait"); });
}

void MonkeyMania::SetLevel(int newLevel) {
  level = std::max(newLevel, 1);
  highestLevel = std::max(highestLevel, level);
  levelLabel->SetText(fmt::format("{}: <b>{}</b>", Terms::level(), level));
  highestLevelLabel->SetText(fmt::format("{}: <b>{}</b>", Terms::highestLevel(), highestLevel));
}

// --- Stars

void MonkeyMania::EarnStar() {
  ++starsEarned;
  ++tempStarsEarned;
  FlyStarToSlot();
  correctSound->Play();
  if (tempStarsEarned >= starsInGroup) {
    confettiOverlay->object->SetActive(true);
    ShowQuitPopup(Format(Terms::titleYouveEarnedStars(), starsEarned), Terms::messageQuitAndCollectYourStars(), true);
  } else if (level == std::max(highestLevel, minimumLevelRequiredForHighScore) && !highScoreBeaten) {
    highScoreBeaten = true;
    ShowQuitPopup(Terms::titleYouveBeatenYourRecord(), Format(Terms::messageYourNewBestLevel(), level + 1));
  }
}

// Saves the star and the level straight away, so that the child keeps them even if they close the app. Collecting the
// stars is only a celebration.
void MonkeyMania::SaveStarAndLevel() {
  const std::string key = BestMonkeyLevelKey(operation);
  const int best = std::max(highestLevel, CurrentStateManager::GetJsonProperty(key, "versioned", 1));
  CurrentStateManager::SetJsonProperty(key, best, "versioned");
  RecordManager::UpdateRecord("monkeyGameLevel", best, false, "maths");
  GameVisit::AwardOneStar();
}

void MonkeyMania::FlyStarToSlot() {
  Ref<SceneObject> star = Duplicate(*starTemplate), slot = starGroup->Child(size_t(tempStarsEarned - 1));
  star->SetAsLastSibling();
  Tweens::RotateBy(*star, 720, 0.5f);
  Tweens::MoveLocalTo(*star, slot->ConvertPointTo(*completedStarGroup, {}), 0.5f);
  Tweens::ScaleTo(*star, 0.6f, 0.6f);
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
  ShowQuitPopup(starsEarned == 1 ? Terms::titleYouveEarned1Star() : Format(Terms::titleYouveEarnedStars(), starsEarned),
                Terms::messageQuitAndCollectYourStars());
}

void MonkeyMania::ShowQuitPopup(const std::string& title, const std::string& message, bool starGroupCompleted) {
  PauseGame();
  auto keepPlaying = [this, starGroupCompleted] {
    if (isLeaving) return;
    GenerateQuestion();
    if (starGroupCompleted) ResetCompletedStarGroup();
  };
  NumberGames::ShowStopPopup(*choiceModal, title, message, starsEarned > 0, {this, [this] { SaveProgress(); }},
                             {this, keepPlaying});
}

void MonkeyMania::PauseGame() {
  nextQuestion.Stop();
  coconutTimer.Stop();
  coconut->body = BodyKind::Static;
  ClearChoices();
}

Task<void> MonkeyMania::SaveProgress() {
  if (std::exchange(isLeaving, true)) co_return;
  homeButton->SetPressable(false);
  visit.LogTime("monkey_mania");
  if (starsEarned > 0) {
    visit.AwardStars(0);
    co_await GameVisit::AnimateAwardedStars(starModal, starsEarned);
  }
  co_await BadgeManager::UpdateBadgeProgress("MONKEYMANIALEVEL");  // the last visit may have been cut off before this
  GameVisit::LoadGamesMenu();
}
