#include "games/shared/GameVisit.h"

#include <algorithm>

#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Clock.h"
#include "flow/AppDelegate.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

void GameVisit::Begin() { timeStarted = Clock::Now(); }

int GameVisit::SecondsPlayed() const { return timeStarted ? int(Clock::Now() - *timeStarted) : 0; }

void GameVisit::AwardStars(int stars, const std::string& game) {
  const int seconds = SecondsPlayed();
  if (timeStarted) Begin();
  Record(stars, seconds, game);
}

void GameVisit::Record(int stars, int seconds, const std::string& game) {
  // AddStars must come first. The day's record recalculates the weekly total, so calling AddStars later would count the
  // stars twice.
  CurrentStateManager::AddStars(stars);
  CurrentStateManager::UpdateTodaysWorkRecordForGames(stars, seconds);
  const bool hasPlayed = stars > 0 || seconds > 0;
  if (!hasPlayed) return;  // the next save is soon enough
  if (!game.empty()) CurrentStateManager::UpdateStarsEarnedForGame(stars, game);
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}

void GameVisit::LogTime(const std::string& page) const { AnalyticsManager::LogTimeSpentOnPage(page, SecondsPlayed()); }

Task<void> GameVisit::AnimateAwardedStars(Ref<TargetGauge> gauge, int stars) {
  if (stars < 1) co_return;

  gauge->SetActiveWithoutUpdate();
  // The stars are already saved, but the needle starts where it was before them.
  const int starsBefore = CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek) - stars;
  gauge->PointNeedleAtStarsValue(std::max(0, starsBefore));
  co_await Tweens::FadeTo(*gauge->canvasGroup, 1, 0.5f);
  if (!gauge) co_return;

  gauge->AddStarsToGaugeOrHUD(stars, /*starsAlreadyAdded=*/true, 1);
  co_await Until([gauge] { return !gauge || gauge->starsFinishedFalling || !gauge->IsActiveAndEnabled(); });
}

void GameVisit::LoadGamesMenu() { SceneParameters::LoadScene("MainMenu", {.viewToShow = "games"}); }
