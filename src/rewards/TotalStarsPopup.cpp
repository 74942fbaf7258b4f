#include "rewards/TotalStarsPopup.h"

#include <algorithm>

#include "localisation/Terms.h"
#include "localisation/terms/rewards.h"
#include "network/AnalyticsManager.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(TotalStarsPopup)

void TotalStarsPopup::Show() {
  const int points = StarBalance();
  const int earnedThisWeek = CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek);
  const int earned = CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned);
  const int spent = std::max(0, earned - points);
  last7DaysLabel->SetText(std::to_string(earnedThisWeek));
  earnedAllTimeLabel->SetText(std::to_string(earned));
  spentAllTimeLabel->SetText(std::to_string(spent));

  const std::string title =
      points == 1 ? Terms::labelYouHaveOneStarToSpend() : Format(Terms::labelYouHaveStarsToSpend(), points);
  ShowPopup({.title = title});
  AnalyticsManager::LogEvent("total_stars_open");
}

void TotalStarsPopup::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("total_stars_close_button");
}

void TotalStarsPopup::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("total_stars_close_overlay");
}
