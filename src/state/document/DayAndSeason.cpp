#include "state/document/DayAndSeason.h"

#include "core/BuildSettings.h"
#include "engine/tasks/Waits.h"
#include "state/FeatureFlags.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

static int QuestionCountForAge(Decimal age, const Util::XADayThresholds& thresholds) {
  const Decimal upTo[] = {thresholds.threshold5ADay, thresholds.threshold6ADay, thresholds.threshold7ADay,
                          thresholds.threshold8ADay, thresholds.threshold9ADay};
  int questions = 5;
  for (Decimal threshold : upTo) {
    if (age < threshold) break;
    ++questions;
  }
  return questions;
}

Task<int> Util::GetNumberOfQuestionsInXADay() {
  if (!CurrentStateManager::IsAssessmentDone()) co_return 5;
  auto thresholds = LoadJson<XADayThresholds>("XADayThresholds", BuildSettings::Instance->productId);
  auto age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  if (age == 0 || thresholds.threshold9ADay == 0) {
    co_return CurrentStateManager::GetJsonProperty("aDay", "versioned", 5);
  }

  int questions = QuestionCountForAge(age, thresholds);
  CurrentStateManager::SetJsonProperty("aDay", questions, "versioned");
  co_return questions;
}

// --- Seasons

struct SeasonWindow {
  Constants::Season season;
  int startMonth, startDay, endMonth, endDay;  // inclusive
  const char* hidden;                          // the setting that turns the season off

  bool Contains(int month, int day) const {
    std::pair today(month, day), start(startMonth, startDay), end(endMonth, endDay);
    if (start > end) return today >= start || today <= end;  // the season spans New Year
    return today >= start && today <= end;
  }
};

std::vector<Constants::Season> Util::GetActiveSeasons() {
  using namespace Constants;
  static const SeasonWindow windows[] = {
      {Season::Christmas, christmasSeasonStartMonth, christmasSeasonStartDay, christmasSeasonEndMonth,
       christmasSeasonEndDay, "christmasHidden"},
      {Season::Easter, easterSeasonStartMonth, easterSeasonStartDay, easterSeasonEndMonth, easterSeasonEndDay,
       "easterHidden"},
      {Season::Halloween, halloweenSeasonStartMonth, halloweenSeasonStartDay, halloweenSeasonEndMonth,
       halloweenSeasonEndDay, "halloweenHidden"},
      {Season::GuyFawkes, guyFawkesSeasonStartMonth, guyFawkesSeasonStartDay, guyFawkesSeasonEndMonth,
       guyFawkesSeasonEndDay, "guyFawkesHidden"},
      {Season::Summer, summerSeasonStartMonth, summerSeasonStartDay, summerSeasonEndMonth, summerSeasonEndDay,
       "summerHidden"},
  };
  auto& settings = *BuildSettings::Instance;
  bool test = settings.enableTestDateForAccessories;
  int month = test ? settings.testMonthToUseForAccessories : MonthOf(Clock::Local());
  int day = test ? settings.testDayToUseForAccessories : DayOf(Clock::Local());

  std::vector<Season> active;
  for (auto& window : windows) {
    bool hidden = CurrentStateManager::GetJsonProperty(window.hidden, "versioned", false);
    if (hidden || !window.Contains(month, day)) continue;
    if (window.season == Season::Christmas && !FeatureFlags::ChristmasFeaturesEnabled()) continue;
    active.push_back(window.season);
  }
  return active;
}

Task<void> Util::DevelopmentInitialisation() {
  if (!BuildSettings::Instance->isDevelopmentEnabled) co_return;  // a released app never signs in a test user
  co_await Until([] { return bool(CurrentStateManager::Instance); });
  if (!CurrentStateManager::currentState.IsNull()) co_return;
  co_await Until([] { return bool(UserManager::Instance); });
  co_await UserManager::DevelopmentInitialisation();
}
