#include "learningzone/panels/LZTargetTab.h"

#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"

COMPONENT(StreakSaverButton)
COMPONENT(LZTargetTab)

void StreakSaverButton::UpdateContent() {
  const bool isArmed = StreakSaverManager::StreakSaverActive();
  label->SetText(isArmed ? Terms::labelStreakSaverInUse() : Terms::labelStreakSavers());
  icon->SetPicture(isArmed ? streakSaverActiveSprite : streakSaverSprite);
}

static std::string LabelOfTargetStatus(const std::string& status) {
  if (status == "Overuse") return Terms::labelTargetOveruse();
  if (status == "Green") return Terms::labelTargetGreen();
  return status == "Amber" ? Terms::labelTargetOrange() : Terms::labelTargetRed();
}

Task<void> LZTargetTab::Show() {
  AnalyticsManager::LogEvent("target_overview_open");
  starsSevenDaysValue->SetText(std::to_string(CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek)));
  totalPointsValue->SetText(std::to_string(CurrentStateManager::GetJsonProperty(StateKeys::points)));
  totalStarsValue->SetText(std::to_string(CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned)));
  const std::string streak = std::to_string(StreakManager::GetCurrentStreak());
  currentStreakValue->SetText(streak);
  streakSaverCurrentStreakValue->SetText(streak);
  const bool hasEarnedSaver = StreakSaverManager::FirstStreakSaverEarned();
  streakSaverContent->SetActive(hasEarnedSaver);
  currentStreakContent->SetActive(!hasEarnedSaver);

  const std::string status = co_await CurrentStateManager::GetTargetStatus();
  targetStatusText->SetText(LabelOfTargetStatus(status));
  streakSaverButton->UpdateContent();
  ShowPopup({.title = Terms::label7DayTargetTitle()});
  co_await targetGauge->UpdateHUD();
}

void LZTargetTab::StreakSaverButtonPressed() {
  AnalyticsManager::LogEvent("target_overview_streak_button_pressed");
  ClosePopup();
  object->GetInParents<ILearningZone>()->streakSaverModal->ShowPopup(Callback<>());
  inStreakSaverWalkthrough = false;
}

void LZTargetTab::LogClose(const std::string& source) { AnalyticsManager::LogEvent("target_overview_close_" + source); }

void LZTargetTab::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  LogClose("button");
}

void LZTargetTab::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  LogClose("overlay");
}
