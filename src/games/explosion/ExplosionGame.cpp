#include "games/explosion/ExplosionGame.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/values/Log.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/RecordManager.h"

COMPONENT(ExplosionGame)
COMPONENT(ExplosionGameIntro)

static std::string HighestLevelKey(const std::string& gameType, const std::string& operation) {
  return gameType + "Game" + operation + "HighestLevel";
}

void ExplosionGameIntro::OnOperationChosen(const std::string& sign) {
  game->operation = sign;
  game->level = game->highestLevel =
      std::max(1, CurrentStateManager::GetJsonProperty(HighestLevelKey(gameType, sign), "maths", 0));
}

// --- A round

void ExplosionGame::StartGame() {
  visit.Begin();
  FetchLevelData();
  const Decimal age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge, Decimal(4));
  MaxTime = age > BuildSettings::Instance->earlyYearGamesThreshold ? 42 : 30;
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
  std::vector<Ref<SceneObject>> areas = explosiveAreas;
  Random::Shuffle(areas);
  for (size_t i = 0; i < totalAnswers; ++i) {
    SceneObject& area = *areas.at(i);
    const int kinds = std::min(int(explosiveTemplates.size()), area.name == "SmallCake" ? 3 : 6);
    Ref<Explosive> explosive = Duplicate(explosiveTemplates.at(Random::Whole(0, kinds)), &area);
    explosive->object->SetLocalPosition({});
    explosive->Light(std::stoi(Answers[i]), float(MaxTime));
    Explosives.push_back(explosive);
  }
}

void ExplosionGame::StopTimers() {
  Tweens::StopInSubtree(*object);
  Tweens::SetSpeedInSubtree(*object, TimeScale = 1);
}

void ExplosionGame::HideTargetGauge() {
  targetGauge->canvasGroup->SetOpacity(0);
  targetGauge->object->SetActive(false);
}

void ExplosionGame::SetLevel(int newLevel) {
  level = std::max(newLevel, 1);
  highestLevel = std::max(highestLevel, level);
  levelLabel->SetText(fmt::format("{}: {}", Terms::labelLevel(), level));
  CurrentStateManager::SetJsonProperty(HighestLevelKey(gameType, operation), highestLevel, "versioned");
  RecordManager::UpdateRecord(IsCakeGame() ? "bakeryGameLevel" : "bombGameLevel", highestLevel, false, "maths");
}

// --- Answers

void ExplosionGame::MarkCorrect() {
  fizzleSound->Play();
  if (++currentIndex < Questions.size()) questionLabel->SetText(Questions[currentIndex]);
  else CompleteRound();
}

void ExplosionGame::CompleteRound() {
  StopTimers();
  for (auto& explosive : Explosives) Tweens::FadeTo(*explosive->canvasGroup, 0.5f, 0.3f);
  questionLabel->SetText(Questions.back() + " " + Answers.back());
  correctSound->Play();
  confetti->SetActive(false);
  confetti->SetActive(true);
  SetLevel(level + 1);
  ++StarsEarned;
  visit.AwardStars(1);
  GameVisit::AnimateAwardedStars(targetGauge, 1);
  TweenSequence(this).Wait(2.5f).Call(this, [this] { ContinueAfterStar(); });
}

void ExplosionGame::ContinueAfterStar() {
  if (StarsEarned != 5) return GenerateDisplay();
  HideTargetGauge();
  NumberGames::ShowStopPopup(*choiceModal, Format(Terms::titleExplosionGameLevelReached(), level),
                             Terms::messageQuitAndCollectYourStars(), true, {this, [this] { ExitGame(); }},
                             {this, [this] { GenerateDisplay(); }});
}

void ExplosionGame::MarkIncorrect() {
  TimeScale -= 0.25f;
  if (TimeScale < 0.5f) return TimeOutAnswer();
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

void ExplosionGame::PlayExplosion(const Explosive& explosive) {
  auto someTime = [] { return float(Random::Whole(1, 5)) * 0.4f; };
  Ref<Image> bang = Duplicate(GetRandomIndex(explosionTemplates), positionBounds.Get());
  const Vec2 place = explosive.label->object->ConvertPointTo(*positionBounds, {0, float(Random::Whole(4, 8)) * 10});
  bang->object->SetLocalPosition(place);
  Tweens::ScaleTo(*bang->object, float(Random::Whole(1, 3)), someTime());
  Tweens::MoveLocalYTo(*bang->object, place.y - float(Random::Whole(0, 4)) * 10, someTime());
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
  NumberGames::ShowStopPopup(*choiceModal, Terms::titleQuitGame(), Terms::messageAreYouSureYouWantToQuit(), false,
                             {this, [this] { ExitGame(); }}, {this, [this] { Resume(); }});
}

Task<void> ExplosionGame::ExitGame() {
  if (std::exchange(isLeaving, true)) co_return;
  StopTimers();
  visit.LogTime(IsCakeGame() ? "bakery_blast" : "maths_explosion");
  visit.AwardStars(0);
  co_await BadgeManager::UpdateBadgeProgress(IsCakeGame() ? "BAKERYBLASTLEVEL" : "MATHSEXPLOSIONLEVEL");
  GameVisit::LoadGamesMenu();
}
