#include "state/progress/StreakSaverManager.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "engine/values/culture/Culture.h"
#include "network/AnalyticsManager.h"
#include "state/FeatureFlags.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/StreakManager.h"

namespace StreakSaverManager {

static bool savingStreak = false, streakReset = false;

const std::string& StreakSaverKey() { return streakSaverKey.at(size_t(BuildSettings::Instance->productId)); }

// --- Stored in the document

Json StreakSaverData() {
  return CurrentStateManager::GetJsonProperty<Json>(StreakSaverKey(), "universal", Json::Object());
}

void SetStreakSaverData(const Json& data) {
  if (FeatureFlags::StreakSaverEnabled()) CurrentStateManager::SetJsonProperty(StreakSaverKey(), data, "universal");
}

template <class T>
static void StoreSaverMember(std::string_view name, const T& value) {
  if (!FeatureFlags::StreakSaverEnabled()) return;
  Json data = StreakSaverData();
  data.Set(name, ToJson(value));
  SetStreakSaverData(data);
}

int StreakSavers() {
  return FeatureFlags::StreakSaverEnabled() ? StreakSaverData().Get("streakSaversRemaining", 0) : 0;
}
void SetStreakSavers(int count) {
  StoreSaverMember("streakSaversRemaining", std::clamp(count, 0, maximumStreakSavers));
}

bool StreakSaverActive() {
  return FeatureFlags::StreakSaverEnabled() && StreakSaverData().Get("streakSaverActive", false);
}
void SetStreakSaverActive(bool active) { StoreSaverMember("streakSaverActive", active && StreakSavers() > 0); }

bool FirstStreakSaverEarned() {
  return FeatureFlags::StreakSaverEnabled() && StreakSaverData().Get("isFirstStreakSaverEarned", false);
}
void SetFirstStreakSaverEarned(bool earned) { StoreSaverMember("isFirstStreakSaverEarned", earned); }

// Replaces invalid values with empty ones, so that a damaged document can't stop an exercise from being recorded.
std::vector<Exercise> Exercises() {
  std::vector<Exercise> exercises;
  for (const Json& each : StreakSaverData()["exercises"].Items())
    exercises.push_back({each.Get("exercise_type", ""), each.Get("attempt_date", "")});
  return exercises;
}
void SetExercises(const std::vector<Exercise>& exercises) { StoreSaverMember("exercises", exercises); }

std::vector<Inactivity> Inactivities() {
  std::vector<Inactivity> inactivities;
  for (const Json& each : StreakSaverData()["inactivity"].Items())
    inactivities.push_back({each.Get("start_date", ""), each.Get("end_date", "")});
  return inactivities;
}
void SetInactivities(const std::vector<Inactivity>& inactivities) { StoreSaverMember("inactivity", inactivities); }

// --- News for the learning zone

bool SavingStreak() { return savingStreak && FeatureFlags::StreakSaverEnabled(); }
void SetSavingStreak(bool saving) { savingStreak = saving && FeatureFlags::StreakSaverEnabled(); }
bool StreakReset() { return streakReset && FeatureFlags::StreakSaverEnabled(); }
void SetStreakReset(bool reset) { streakReset = reset && FeatureFlags::StreakSaverEnabled(); }
bool StreakSaverEarned() {
  return FeatureFlags::StreakSaverEnabled() && StreakSaverData().Get("isStreakSaverEarned", false);
}
void SetStreakSaverEarned(bool earned) {
  StoreSaverMember("isStreakSaverEarned", earned);
  if (earned && StreakSaverEarned()) AnalyticsManager::LogEvent("streak_saver_earned");
}

// --- Actions

void AddStreakSaver() { SetStreakSavers(StreakSavers() + 1); }

void ActivateStreakSaver() {
  const bool hasSaver = StreakSavers() != 0;
  if (hasSaver) SetStreakSaverActive(true);
}

void UseStreakSaver() {
  if (!FeatureFlags::StreakSaverEnabled()) return;
  const int savers = StreakSavers();
  if (savers == 0) SetStreakSaverEarned(false);  // uses up an earned saver that hasn't been handed out yet
  SetStreakSavers(savers - 1);                   // doesn't go below 0
  SetStreakSaverActive(false);
  AnalyticsManager::LogEvent("streak_saver_used");
}

void RecordExercise(bool onePerDay) {
  constexpr size_t exercisesPerSaver = 5;
  if (!FeatureFlags::StreakSaverEnabled()) return;
  const std::string today = Culture::Invariant().FormatDate(Clock::Local(), "yyyy-MM-dd");
  std::vector<Exercise> exercises = Exercises();
  const bool hasOneToday =
      std::ranges::any_of(exercises, [&](const Exercise& each) { return each.attempt_date.contains(today); });
  if (onePerDay && hasOneToday) return;

  exercises.push_back({SceneParameters::exercise.Name(), today});
  if (exercises.size() >= exercisesPerSaver) {
    exercises.clear();
    SetStreakSaverEarned(true);
  }
  SetExercises(exercises);
}

void RecordInactiveDays(const std::string& startDate, const std::string& endDate) {
  auto inactivities = Inactivities();
  inactivities.push_back({startDate, endDate});
  SetInactivities(inactivities);
}

void ResetInactivity() { SetInactivities({}); }

static std::string DateOf(int64_t day) {
  return Culture::Invariant().FormatDate(FromUnixSeconds(day * Days::length), "yyyy-MM-dd");
}

static int64_t DayNumberOf(const std::string& date) {
  return ToUnixSeconds(ParseDateTime(date).value_or(earliestDateTime)) / Days::length;
}

int RemoveInactiveDaysSince(int64_t day) {
  int removedDays = 0;
  std::vector<Inactivity> kept;
  for (Inactivity inactivity : Inactivities()) {
    const int64_t firstDay = DayNumberOf(inactivity.start_date);
    const int64_t endDay = DayNumberOf(inactivity.end_date);  // exclusive
    if (endDay > day) {
      removedDays += int(endDay - std::max(firstDay, day));
      inactivity.end_date = DateOf(day);
    }
    const bool hasEarlierDays = firstDay < day;
    if (hasEarlierDays) kept.push_back(inactivity);
  }
  if (removedDays > 0) SetInactivities(kept);
  return removedDays;
}

void UpdateStreakWithInactiveDays() {
  if (!FeatureFlags::StreakSaverEnabled()) return;
  UseStreakSaver();
  Json streak = StreakManager::GetStreakData();
  const int64_t today = Days::Today();
  const int64_t firstMissedDay = streak.Get<int64_t>("workLastDone", 0) + 1;
  RecordInactiveDays(DateOf(firstMissedDay), DateOf(today));

  const int64_t missedDays = today - firstMissedDay;
  const int64_t inactiveDays = streak.Get<int64_t>("inactiveDays", 0) + missedDays;
  streak.Set("inactiveDays", inactiveDays);
  streak.Set("workLastDone", today - 1);  // so that today's work continues the streak
  streak.Set("currentStreak", today - streak.Get<int64_t>("start", 0) - inactiveDays);
  CurrentStateManager::SetJsonProperty(StreakManager::StreakKey(), streak, "universal");
}

}  // namespace StreakSaverManager
