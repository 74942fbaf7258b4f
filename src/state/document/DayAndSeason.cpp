#include "state/document/DayAndSeason.h"

#include <compare>

#include "core/BuildSettings.h"
#include "engine/tasks/Waits.h"
#include "state/FeatureFlags.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

static constexpr int minQuestionsInXADay = 5;

// The child gets 5 questions until they reach the age threshold5ADay, then 6 until threshold6ADay, and so on.
static int QuestionCountForAge(Decimal age, const Util::XADayThresholds& thresholds) {
  const Decimal agesForOneMore[] = {thresholds.threshold5ADay, thresholds.threshold6ADay, thresholds.threshold7ADay,
                                    thresholds.threshold8ADay, thresholds.threshold9ADay};
  int questions = minQuestionsInXADay;
  for (Decimal ageForOneMore : agesForOneMore) {
    if (age < ageForOneMore) break;
    ++questions;
  }
  return questions;
}

Task<int> Util::GetNumberOfQuestionsInXADay() {
  if (!CurrentStateManager::IsAssessmentDone()) co_return minQuestionsInXADay;
  const auto thresholds = LoadJson<XADayThresholds>("XADayThresholds", BuildSettings::Instance->productId);
  const auto age = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  const bool canCalculate = age != 0 && thresholds.threshold9ADay != 0;
  if (!canCalculate) co_return CurrentStateManager::GetJsonProperty("aDay", productSection, minQuestionsInXADay);

  const int questions = QuestionCountForAge(age, thresholds);
  CurrentStateManager::SetJsonProperty("aDay", questions, productSection);  // for when it can't be calculated
  co_return questions;
}

// --- Seasons

namespace {

struct MonthAndDay {
  int month, day;
  auto operator<=>(const MonthAndDay&) const = default;
};

struct SeasonWindow {
  Constants::Season season;
  MonthAndDay start, end;  // inclusive
  const char* hidden;      // the setting that turns the season off

  bool Contains(MonthAndDay today) const {
    const bool spansNewYear = start > end;
    if (spansNewYear) return today >= start || today <= end;
    return today >= start && today <= end;
  }
};

constexpr SeasonWindow seasonWindows[] = {
    {Constants::Season::Christmas,
     {Constants::christmasSeasonStartMonth, Constants::christmasSeasonStartDay},
     {Constants::christmasSeasonEndMonth, Constants::christmasSeasonEndDay},
     "christmasHidden"},
    {Constants::Season::Easter,
     {Constants::easterSeasonStartMonth, Constants::easterSeasonStartDay},
     {Constants::easterSeasonEndMonth, Constants::easterSeasonEndDay},
     "easterHidden"},
    {Constants::Season::Halloween,
     {Constants::halloweenSeasonStartMonth, Constants::halloweenSeasonStartDay},
     {Constants::halloweenSeasonEndMonth, Constants::halloweenSeasonEndDay},
     "halloweenHidden"},
    {Constants::Season::GuyFawkes,
     {Constants::guyFawkesSeasonStartMonth, Constants::guyFawkesSeasonStartDay},
     {Constants::guyFawkesSeasonEndMonth, Constants::guyFawkesSeasonEndDay},
     "guyFawkesHidden"},
    {Constants::Season::Summer,
     {Constants::summerSeasonStartMonth, Constants::summerSeasonStartDay},
     {Constants::summerSeasonEndMonth, Constants::summerSeasonEndDay},
     "summerHidden"},
};

}  // namespace

DateTime Util::TodayForSeasons() {
  const BuildSettings& settings = *BuildSettings::Instance;
  const DateTime now = Clock::Local();
  if (!settings.enableTestDateForAccessories) return now;
  return MakeDateTime(YearOf(now), settings.testMonthToUseForAccessories, settings.testDayToUseForAccessories);
}

std::vector<Constants::Season> Util::GetActiveSeasons() {
  using Constants::Season;
  const DateTime date = TodayForSeasons();
  const MonthAndDay today = {MonthOf(date), DayOf(date)};
  std::vector<Season> active;
  for (const SeasonWindow& window : seasonWindows) {
    const bool isHidden = CurrentStateManager::GetJsonProperty(window.hidden, productSection, false);
    if (isHidden || !window.Contains(today)) continue;
    if (window.season == Season::Christmas && !FeatureFlags::ChristmasFeaturesEnabled()) continue;
    active.push_back(window.season);
  }
  return active;
}

Task<void> Util::DevelopmentInitialisation() {
  if (!BuildSettings::Instance->isDevelopmentEnabled) co_return;  // a released app never signs in a test user
  co_await Until([] { return bool(CurrentStateManager::Instance); });
  const bool isSignedIn = !CurrentStateManager::currentState.IsNull();
  if (isSignedIn) co_return;  // this scene wasn't started directly
  co_await Until([] { return bool(UserManager::Instance); });
  co_await UserManager::DevelopmentInitialisation();
}
