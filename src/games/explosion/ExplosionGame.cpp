#include "games/explosion/ExplosionGame.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/values/Log.h"
#include "games/shared/StopPopup.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/RecordManager.h"

COMPONENT(ExplosionGame)
COMPONENT(ExplosionGameIntro)

// The key is in the "maths" section. In this game, that is also `productSection`, because only the maths app has the
// game.
static std::string HighestLevelKey(const std::string& gameType, const std::string& operation) {
  return gameType + "Game" + operation + "HighestLevel";
}

void ExplosionGameIntro::OnOperationChosen(const std::string& sign) {
  const int bestLevel = CurrentStateManager::GetJsonProperty(HighestLevelKey(gameType, sign), "maths", 0);
  game->operation = sign;
  game->highestLevel = std::max(1, bestLevel);
  game->level = game->highestLevel;
}

// --- A round

void ExplosionGame::StartGame() {
  visit.Begin();
  FetchLevelData();
  const Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge, Decimal(4));
  const bool isOlderChild = age > BuildSettings::Instance->earlyYearGamesThreshold;
  constexpr int secondsForYoungerChildren = 30, secondsForOlderChildren = 42;
  MaxTime = isOlderChild ? secondsForOlderChildren : secondsForYoungerChildren;
  SetLevel(level);
  GenerateDisplay();
}

void ExplosionGame::FetchLevelData() {
  levelData = ExplosiveData::Load(IsCakeGame() ? "BakeryBlast" : "MathsExplosion");
}

void ExplosionGame::GenerateQuestions() {
  Questions.clear();
  Answers.clear();
  for (const Sums::Sum& sum : Sums::GenerateRound(levelData, level, operation, totalAnswers)) {
    Questions.push_back(sum.question);
    Answers.push_back(std::to_string(sum.answer));
  }
}

void ExplosionGame::GenerateDisplay() {
  StopTimers();
  HideTargetGauge();
  GenerateQuestions();
  const bool hasRound = Answers.size() == totalAnswers;
  object->SetActive(hasRound);
  intro->SetShown(!hasRound);
  if (!hasRound) return Log::Error("The {} game's level table has no round for level {}", gameType, level);

  currentIndex = 0;
  questionLabel->SetText(Questions.front());
  PlaceExplosives();
  StartTimers();
}

// Starts the ticking, and the time limit.
void ExplosionGame::StartTimers() {
  TweenSequence(this)
      .Call(this, [this] { tickSound->Play(); })
      .Wait(0.5f)
      .Call(this, [this] { tockSound->Play(); })
      .Wait(0.5f)
      .Loop(-1);
  Timeout = TweenSequence(this).Wait(float(MaxTime)).Call(this, [this] { TimeOutAnswer(); });
}

void ExplosionGame::PlaceExplosives() {
  for (auto& explosive : Explosives) Destroy(explosive->object);
  Explosives.clear();

  constexpr int smallTemplates = 3;  // come first in the layout files
  const int allTemplates = int(explosiveTemplates.size());
  std::vector<Ref<SceneObject>> areas = explosiveAreas;
  Random::Shuffle(areas);
  for (size_t i = 0; i < totalAnswers; ++i) {
    SceneObject& area = *areas.at(i);
    const bool isSmall = area.name == "SmallCake";
    const int templateIndex = Random::Whole(0, isSmall ? smallTemplates : allTemplates);
    Ref<Explosive> explosive = Duplicate(explosiveTemplates.at(templateIndex), &area);
    explosive->object->SetLocalPosition({});
    explosive->Light(std::stoi(Answers[i]), float(MaxTime));
    Explosives.push_back(explosive);
  }
}

void ExplosionGame::StopTimers() {
  TimeScale = 1;
  Tweens::StopInSubtree(*object);
  Tweens::SetSpeedInSubtree(*object, 1);
}

void ExplosionGame::HideTargetGauge() {
  targetGauge->canvasGroup->SetOpacity(0);
  targetGauge->object->SetActive(false);
}

void ExplosionGame::SetLevel(int newLevel) {
  level = std::max(newLevel, 1);
  highestLevel = std::max(highestLevel, level);
  levelLabel->SetText(fmt::format("{}: {}", Terms::labelLevel(), level));
  CurrentStateManager::SetJsonProperty(HighestLevelKey(gameType, operation), highestLevel, productSection);
  RecordManager::UpdateRecord(IsCakeGame() ? "bakeryGameLevel" : "bombGameLevel", highestLevel, /*alwaysUpdate=*/false,
                              "maths");
}

// --- Answers

void ExplosionGame::MarkCorrect() {
  fizzleSound->Play();
  ++currentIndex;
  const bool hasNextQuestion = currentIndex < Questions.size();
  if (hasNextQuestion) questionLabel->SetText(Questions[currentIndex]);
  else CompleteRound();
}

void ExplosionGame::CompleteRound() {
  StopTimers();
  for (auto& explosive : Explosives) Tweens::FadeTo(*explosive->canvasGroup, 0.5f, 0.3f);
  questionLabel->SetText(Questions.back() + " " + Answers.back());
  correctSound->Play();
  confetti->SetActive(false);  // so that it starts again
  confetti->SetActive(true);

  SetLevel(level + 1);
  ++StarsEarned;
  visit.AwardStars(1);
  GameVisit::AnimateAwardedStars(targetGauge, 1);
  TweenSequence(this).Wait(2.5f).Call(this, [this] { ContinueAfterStar(); });
}

void ExplosionGame::ContinueAfterStar() {
  constexpr int starsBeforeOffer = 5;
  const bool offersToStop = StarsEarned == starsBeforeOffer;  // only once in a visit
  if (!offersToStop) return GenerateDisplay();

  HideTargetGauge();
  Games::ShowStopPopup(*choiceModal, Format(Terms::titleExplosionGameLevelReached(), level),
                       Terms::messageQuitAndCollectYourStars(), /*collectsStars=*/true, {this, [this] { ExitGame(); }},
                       {this, [this] { GenerateDisplay(); }});
}

// After the first wrong tap, the fuses burn a third faster than usual, and after the second one, twice as fast. The
// third one ends the round.
void ExplosionGame::MarkIncorrect() {
  TimeScale -= 0.25f;
  const bool isThirdMistake = TimeScale < 0.5f;
  if (isThirdMistake) return TimeOutAnswer();

  Tweens::SetSpeedInSubtree(*object, 1 / TimeScale);
  incorrectSound->Play();
}

void ExplosionGame::TimeOutAnswer() {
  StopTimers();
  GetRandomIndex(explosionSounds)->Play();
  for (auto& explosive : Explosives) {
    if (explosive->IsBurning()) PlayExplosion(*explosive);
    explosive->Extinguish();
    explosive->canvasGroup->SetOpacity(0.5f);
    explosive->label->SetText("");
  }

  SetLevel(level - 1);
  TweenSequence(this).Wait(2.2f).Call(this, [this] { GenerateDisplay(); });
}

// The explosion starts a little above the answer, and grows, sinks and fades. Its size and speed are random.
void ExplosionGame::PlayExplosion(const Explosive& explosive) {
  const auto randomSeconds = [] { return float(Random::Whole(1, 5)) * 0.4f; };
  Ref<Image> bang = Duplicate(GetRandomIndex(explosionTemplates), positionBounds.Get());
  const float height = float(Random::Whole(4, 8)) * 10;
  const Vec2 start = explosive.label->object->ConvertPointTo(*positionBounds, {0, height});
  bang->object->SetLocalPosition(start);

  const float scale = float(Random::Whole(1, 3));
  Tweens::ScaleTo(*bang->object, scale, randomSeconds());
  const float endY = start.y - float(Random::Whole(0, 4)) * 10;
  Tweens::MoveLocalYTo(*bang->object, endY, randomSeconds());
  Tweens::FadeTo(*bang, 0, 2).With(Ease::InQuad).Then(this, [bang] { Destroy(bang->object); });
}

// --- Pausing and leaving

void ExplosionGame::Pause() {
  Tweens::PauseInSubtree(*object);
  questionLabel->object->SetActive(false);
  for (auto& explosive : Explosives) explosive->SetPaused(true);
}

void ExplosionGame::Resume() {
  Tweens::ResumeInSubtree(*object);
  questionLabel->object->SetActive(true);
  for (auto& explosive : Explosives) explosive->SetPaused(false);
}

void ExplosionGame::ShowQuitPopup() {
  Games::ShowStopPopup(*choiceModal, Terms::titleQuitGame(), Terms::messageAreYouSureYouWantToQuit(),
                       /*collectsStars=*/false, {this, [this] { ExitGame(); }}, {this, [this] { Resume(); }});
}

Task<void> ExplosionGame::ExitGame() {
  if (isLeaving) co_return;
  isLeaving = true;
  StopTimers();

  visit.LogTime(IsCakeGame() ? "bakery_blast" : "maths_explosion");
  visit.RecordTime();
  co_await BadgeManager::UpdateBadgeProgress(IsCakeGame() ? "BAKERYBLASTLEVEL" : "MATHSEXPLOSIONLEVEL");
  GameVisit::LoadGamesMenu();
}
