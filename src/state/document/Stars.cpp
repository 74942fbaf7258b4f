#include <algorithm>

#include "engine/storage/StoredSettings.h"
#include "engine/values/Numbers.h"
#include "engine/values/Random.h"
#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/RecordManager.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

static void AddToCounter(const std::string& property, int count) {
  int before = CurrentStateManager::GetJsonProperty(property, "versioned", 0);
  CurrentStateManager::SetJsonProperty(property, before + count, "versioned");
}

// Counts stars by device, so that a merge of two copies can tell which stars one of them lacks.
static void AddDeviceStars(int stars) {
  if (!StoredSettings::Has("deviceNumber")) {
    StoredSettings::SetNumber("deviceNumber", RandomGenerator().Whole(1, INT32_MAX));
  }
  const std::string device = StoredSettings::GetText("deviceNumber");
  Json counts = CurrentStateManager::GetJsonPropertyAs(StateKeys::starsByDevice, Json::Object()).Copy();
  counts.Set(device, counts.Get(device, 0) + stars);
  CurrentStateManager::SetJsonProperty(StateKeys::starsByDevice, counts);
}

static void UpdateStarsOfAllProducts() {
  int total = 0;
  for (StateSection section : productSections) {
    total += CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned.In(section));
  }
  CurrentStateManager::SetJsonProperty(StateKeys::totalStarsOfAllProducts, total);
}

void CurrentStateManager::AddStars(int starsEarned) {
  if (starsEarned < 1 || currentState.IsNull()) return;
  for (auto property : {"totalStarsEarned", "points", "starsThisWeek"}) AddToCounter(property, starsEarned);
  AddDeviceStars(starsEarned);
  UpdateStarsOfAllProducts();
  RecordManager::UpdateRecord("totalStarsEarned", GetJsonProperty(StateKeys::totalStarsEarned), false, "versioned");

  AppHooks::UpdateTimeDependentBadgeProgress("earlyBird", 6, 12);
  AppHooks::UpdateTimeDependentBadgeProgress("noontide", 12, 14);
  AppHooks::UpdateTimeDependentBadgeProgress("afternoonTea", 14, 18);
}

void CurrentStateManager::UpdateTodaysWorkRecordForGames(int starsEarned, int timeSpent) {
  int64_t today = Days::TodayStart();
  Json record = WorkDays::Of(today);
  if (record.IsNull()) record = Json::Object();
  record.Set("pointsOnGames", record.Get("pointsOnGames", 0) + starsEarned);
  record.Set("points", record.Get("points", 0) + starsEarned);
  record.Set("secondsOnGames", record.Get("secondsOnGames", 0) + timeSpent);
  record.Set("saveTimestamp", Days::Now());
  record.Set("unixTimestamp", today);
  record.Set("date", WorkDays::DateText(today));

  SetJsonProperty(StateKeys::starsThisWeek, WorkRecordManager::StarsOfLastSevenDays(WorkDays::Store(record)));
}

void CurrentStateManager::UpdateStarsEarnedForGame(int starsEarned, const std::string& game) {
  AddToCounter("starsEarned" + game, starsEarned);
}

int CurrentStateManager::StarsEarnedToday() { return WorkDays::Of(Days::TodayStart()).Get("points", 0); }

// The weekly target

Task<int> CurrentStateManager::GetDefaultTargetStars() {
  if (GetProduct() == "tables") co_return 50;
  co_return 5 * co_await Util::GetNumberOfQuestionsInXADay() + 10;
}

Task<int> CurrentStateManager::GetTargetStars() {
  if (auto target = GetJsonPropertyAs<std::optional<int>>(StateKeys::targetStars); target && *target != -1) {
    co_return *target;
  }
  int target = co_await GetDefaultTargetStars();
  if (IsAssessmentDone()) SetJsonProperty(StateKeys::targetStars, target);
  co_return target;
}

static int StarsThisWeek() { return CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek); }

Task<bool> CurrentStateManager::IsUserMeetingTarget() {
  bool met = StarsThisWeek() >= co_await GetTargetStars();
  bool applies = GetJsonProperty(StateKeys::applyTarget);
  if (met && !applies) SetJsonProperty(StateKeys::applyTarget, true);
  co_return met || !applies;
}

Task<std::string> CurrentStateManager::GetTargetStatus() {
  int target = co_await GetTargetStars(), stars = StarsThisWeek();
  if (stars > 1400) co_return "Overuse";
  if (target / 2.0 > stars) co_return "Red";
  if (stars < target) co_return "Amber";
  co_return "Green";
}

Task<int> CurrentStateManager::StarsRequiredToReachGreenZone() {
  int target = co_await GetTargetStars();
  co_return std::max(0, target - StarsThisWeek());
}

Task<int> CurrentStateManager::StarsRequiredToReachAmberZone() {
  int target = co_await GetTargetStars();
  co_return std::max(0, (target + 1) / 2 - StarsThisWeek());
}

// Today's work

bool CurrentStateManager::IsHealthyUsageExceeded() {
  SetJsonPropertyDefault(StateKeys::healthyUsageUnlocked, 1);
  SetJsonPropertyDefault(StateKeys::healthyUsageEnabled, true);
  // Older versions of the app stored a number.
  if (auto number = GetJsonPropertyAs<std::optional<int>>(StateKeys::healthyUsageEnabled)) {
    SetJsonProperty(StateKeys::healthyUsageEnabled, *number == 1);
  }

  bool enabled = GetJsonProperty(StateKeys::healthyUsageEnabled);
  int64_t unlocked = GetJsonProperty(StateKeys::healthyUsageUnlocked);
  return enabled && unlocked != Days::Today() && StarsEarnedToday() > Constants::dailyHealthyUsageStarLimit;
}

// After a missed day, the first exercise counts for yesterday, so it's in yesterday's record.
static std::vector<Json> ExercisesDoneToday() {
  std::vector<Json> done;
  for (auto& record : WorkDays::All()) {
    const int64_t daysAgo = (Days::TodayStart() - WorkDays::TimeOf(record)) / Days::length;
    if (daysAgo != 0 && daysAgo != 1) continue;
    for (auto& exercise : record["exercises"].Items()) {
      if (daysAgo == 0 || WorkDays::TimeOf(exercise) / Days::length == Days::Today()) done.push_back(exercise);
    }
  }
  return done;
}

bool CurrentStateManager::QuestionsAnsweredAtLeastOnceToday() {
  static const std::string assessment = std::to_string(WorkRecordManager::GetExerciseId("assessment"));
  return StarsEarnedToday() > 0 || std::ranges::any_of(ExercisesDoneToday(), [](const Json& exercise) {
           return exercise.Get("points", 0) > 0 || exercise.Get("exerciseTypeId", "") == assessment;
         });
}

bool CurrentStateManager::ExercisesCompletedTodayIncludeAnyOf(const std::vector<ExerciseKind>& exerciseTypes) {
  std::vector<std::string> wanted;
  for (ExerciseKind kind : exerciseTypes) {
    auto found = WorkRecordManager::exerciseIds.find(kind.Name());
    if (found != WorkRecordManager::exerciseIds.end()) wanted.push_back(std::to_string(found->second));
  }
  return std::ranges::any_of(ExercisesDoneToday(), [&](const Json& exercise) {
    return StateValues::Contains(wanted, exercise.Get("exerciseTypeId", ""));
  });
}
