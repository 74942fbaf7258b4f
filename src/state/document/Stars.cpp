#include <algorithm>

#include "engine/storage/StoredSettings.h"
#include "engine/values/Random.h"
#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/RecordManager.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

static void AddToCounter(const std::string& property, int count) {
  int before = CurrentStateManager::GetJsonProperty(property, productSection, 0);
  CurrentStateManager::SetJsonProperty(property, before + count, productSection);
}

// Returns the random number that identifies this device. Draws it the first time.
static std::string DeviceNumber() {
  const bool hasNumber = StoredSettings::Has("deviceNumber");
  if (!hasNumber) StoredSettings::SetNumber("deviceNumber", RandomGenerator().Whole(1, INT32_MAX));
  return StoredSettings::GetText("deviceNumber");
}

// Counts stars by device, so that a merge of two copies can tell which stars one of them lacks.
static void AddDeviceStars(int stars) {
  const std::string device = DeviceNumber();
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
  const int total = GetJsonProperty(StateKeys::totalStarsEarned);
  RecordManager::UpdateRecord("totalStarsEarned", total, /*alwaysUpdate=*/false, productSection);

  // These badges are for working in the morning, at noon and in the afternoon.
  AppHooks::UpdateTimeDependentBadgeProgress("earlyBird", 6, 12);
  AppHooks::UpdateTimeDependentBadgeProgress("noontide", 12, 14);
  AppHooks::UpdateTimeDependentBadgeProgress("afternoonTea", 14, 18);
}

void CurrentStateManager::UpdateTodaysWorkRecordForGames(int starsEarned, int timeSpent) {
  const int64_t today = Days::TodayStart();
  Json record = WorkDays::Of(today);
  if (record.IsNull()) record = Json::Object();
  record.Set("pointsOnGames", record.Get("pointsOnGames", 0) + starsEarned);
  record.Set("points", record.Get("points", 0) + starsEarned);
  record.Set("secondsOnGames", record.Get("secondsOnGames", 0) + timeSpent);
  record.Set("saveTimestamp", Days::Now());
  record.Set("unixTimestamp", today);
  record.Set("date", WorkDays::DateText(today));

  const std::vector<Json> days = WorkDays::Store(record);
  SetJsonProperty(StateKeys::starsThisWeek, WorkRecordManager::StarsOfLastSevenDays(days));
}

void CurrentStateManager::UpdateStarsEarnedForGame(int starsEarned, const std::string& game) {
  AddToCounter("starsEarned" + game, starsEarned);
}

int CurrentStateManager::StarsEarnedToday() { return WorkDays::Of(Days::TodayStart()).Get("points", 0); }

// The weekly target

Task<int> CurrentStateManager::GetDefaultTargetStars() {
  if (GetProduct() == "tables") co_return 50;  // four exercises, if most answers are right
  const int questionsPerDay = co_await Util::GetNumberOfQuestionsInXADay();
  co_return 5 * questionsPerDay + 10;  // the questions of five days, and ten more
}

Task<int> CurrentStateManager::GetTargetStars() {
  constexpr int noTarget = -1;
  const auto storedTarget = GetJsonPropertyAs<std::optional<int>>(StateKeys::targetStars);
  const bool hasTarget = storedTarget && *storedTarget != noTarget;
  if (hasTarget) co_return *storedTarget;

  const int target = co_await GetDefaultTargetStars();
  if (IsAssessmentDone()) SetJsonProperty(StateKeys::targetStars, target);
  co_return target;
}

static int StarsThisWeek() { return CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek); }

// The target only applies once the child has met it for the first time. Until then, they can't miss it.
Task<bool> CurrentStateManager::IsUserMeetingTarget() {
  const int starsThisWeek = StarsThisWeek();
  const bool isMet = starsThisWeek >= co_await GetTargetStars();
  const bool applies = GetJsonProperty(StateKeys::applyTarget);
  if (isMet && !applies) SetJsonProperty(StateKeys::applyTarget, true);
  co_return isMet || !applies;
}

Task<std::string> CurrentStateManager::GetTargetStatus() {
  constexpr int maxHealthyStars = 7 * Constants::dailyHealthyUsageStarLimit;
  const int target = co_await GetTargetStars();
  const int stars = StarsThisWeek();
  if (stars > maxHealthyStars) co_return "Overuse";
  if (stars < target / 2.0) co_return "Red";
  if (stars < target) co_return "Amber";
  co_return "Green";
}

Task<int> CurrentStateManager::StarsRequiredToReachGreenZone() {
  int target = co_await GetTargetStars();
  co_return std::max(0, target - StarsThisWeek());
}

Task<int> CurrentStateManager::StarsRequiredToReachAmberZone() {
  const int target = co_await GetTargetStars();
  const int halfOfTarget = (target + 1) / 2;
  co_return std::max(0, halfOfTarget - StarsThisWeek());
}

// Today's work

static void UpgradeHealthyUsageSettings() {
  using State = CurrentStateManager;
  constexpr int neverUnlocked = 1;
  State::SetJsonPropertyDefault(StateKeys::healthyUsageUnlocked, neverUnlocked);
  State::SetJsonPropertyDefault(StateKeys::healthyUsageEnabled, true);
  // Older versions of the app stored a number.
  const auto storedNumber = State::GetJsonPropertyAs<std::optional<int>>(StateKeys::healthyUsageEnabled);
  if (storedNumber) State::SetJsonProperty(StateKeys::healthyUsageEnabled, *storedNumber == 1);
}

bool CurrentStateManager::IsHealthyUsageExceeded() {
  UpgradeHealthyUsageSettings();
  const bool isEnabled = GetJsonProperty(StateKeys::healthyUsageEnabled);
  const int64_t dayUnlocked = GetJsonProperty(StateKeys::healthyUsageUnlocked);
  const bool wasUnlockedToday = dayUnlocked == Days::Today();
  return isEnabled && !wasUnlockedToday && StarsEarnedToday() > Constants::dailyHealthyUsageStarLimit;
}

// After a missed day, the first exercise counts for yesterday, so it's in yesterday's record.
static std::vector<Json> ExercisesDoneToday() {
  std::vector<Json> exercises;
  for (auto& record : WorkDays::All()) {
    const int64_t daysAgo = (Days::TodayStart() - WorkDays::TimeOf(record)) / Days::length;
    const bool isTodaysRecord = daysAgo == 0;
    const bool isYesterdaysRecord = daysAgo == 1;
    if (!isTodaysRecord && !isYesterdaysRecord) continue;
    for (auto& exercise : record["exercises"].Items()) {
      const bool wasDoneToday = isTodaysRecord || WorkDays::TimeOf(exercise) / Days::length == Days::Today();
      if (wasDoneToday) exercises.push_back(exercise);
    }
  }
  return exercises;
}

static ExerciseKind KindOf(const Json& exercise) { return ExerciseKind::WithId(exercise.Get("exerciseTypeId", -1)); }

bool CurrentStateManager::QuestionsAnsweredAtLeastOnceToday() {
  if (StarsEarnedToday() > 0) return true;
  auto countsAsAnswered = [](const Json& exercise) {
    return exercise.Get("points", 0) > 0 || KindOf(exercise) == "assessment";
  };
  return std::ranges::any_of(ExercisesDoneToday(), countsAsAnswered);
}

bool CurrentStateManager::ExercisesCompletedTodayIncludeAnyOf(const std::vector<ExerciseKind>& exerciseTypes) {
  return std::ranges::any_of(ExercisesDoneToday(), [&](const Json& exercise) {
    const ExerciseKind kind = KindOf(exercise);
    return kind && StateValues::Contains(exerciseTypes, kind);
  });
}
