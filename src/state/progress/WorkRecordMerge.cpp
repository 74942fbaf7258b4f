#include <algorithm>
#include <set>

#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

static std::set<int64_t> ReplacedTimes(const std::vector<Json>& exercises) {
  std::set<int64_t> times;
  for (auto& exercise : exercises) {
    for (int64_t time : StateValues::ReadList<int64_t>(exercise[WorkDays::replacedTimes])) times.insert(time);
  }
  return times;
}

// Older versions of the app didn't keep when it was made, so it can't be told apart in the other copy.
static bool HoldsUnknownReplacedExercise(const std::vector<Json>& exercises) {
  return ReplacedTimes(exercises).empty() &&
         std::ranges::any_of(exercises, [](const Json& each) { return each.Get("improved", false); });
}

// What the other copy of this day has and the base doesn't.
static std::vector<Json> MissingExercises(const std::vector<Json>& base, const std::vector<Json>& other) {
  std::set<int64_t> known = ReplacedTimes(base);
  for (auto& exercise : base) known.insert(WorkDays::TimeOf(exercise));
  std::vector<Json> missing;
  for (auto& exercise : other) {
    int64_t time = WorkDays::TimeOf(exercise);
    if (time >= 1 && !known.contains(time)) missing.push_back(exercise);
  }
  return missing;
}

static void UniteTopics(Json day, const Json& otherDay, std::string_view property) {
  std::vector<int> topics;
  for (auto& list : {day[property], otherDay[property]}) {
    for (int topic : StateValues::ReadList<int>(list)) {
      if (!StateValues::Contains(topics, topic)) topics.push_back(topic);
    }
  }
  if (!topics.empty()) day.Set(property, ToJson(topics));
}

// Whether anything was missing.
static bool AddMissingWork(Json day, const Json& otherDay) {
  auto exercises = day["exercises"].Items();
  if (HoldsUnknownReplacedExercise(exercises)) return false;
  auto missing = MissingExercises(exercises, otherDay["exercises"].Items());
  // Of games only the day's sum is known. What each copy has alone can't be told apart: the greater sum is kept.
  const bool hasMoreGames = otherDay.Get("pointsOnGames", 0) > day.Get("pointsOnGames", 0);
  if (missing.empty() && !hasMoreGames) return false;
  for (const char* name : {"pointsOnGames", "secondsOnGames"}) {
    if (hasMoreGames) day.Set(name, otherDay[name]);
  }

  exercises.insert(exercises.end(), missing.begin(), missing.end());
  // The other copy may have improved one that this copy knows by its first run only.
  const std::set<int64_t> replaced = ReplacedTimes(exercises);
  std::erase_if(exercises, [&](const Json& each) { return replaced.contains(WorkDays::TimeOf(each)); });
  std::ranges::sort(exercises, {}, WorkDays::TimeOf);
  day.Set("exercises", ToJson(exercises));
  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day);
  for (auto property : {"powerUpTopics", "addedExtraTopics", "testsPassedWords"}) UniteTopics(day, otherDay, property);
  return true;
}

std::pair<Json, bool> WorkRecordManager::CompareAndMergeWorkRecords(const Json& baseCurrentState,
                                                                    const Json& currentStateToCompareAgainst,
                                                                    const std::string& productName) {
  Json base = baseCurrentState[productName]["workDuringWeek"];
  Json other = currentStateToCompareAgainst[productName]["workDuringWeek"];
  if (!base.IsList() || !other.IsList()) return {};

  bool modified = false;
  std::vector<Json> merged = base.Items(), otherDays = other.Items();
  std::set<int64_t> known;
  for (auto& day : merged) {
    known.insert(WorkDays::TimeOf(day));
    auto otherDay = std::ranges::find(otherDays, WorkDays::TimeOf(day), WorkDays::TimeOf);
    if (otherDay != otherDays.end() && AddMissingWork(day, *otherDay)) modified = true;
  }

  int64_t bound = Days::TodayStart() - 29 * Days::length;
  std::erase_if(merged, [&](const Json& day) { return WorkDays::TimeOf(day) <= bound; });
  for (auto& day : otherDays) {
    if (known.contains(WorkDays::TimeOf(day)) || WorkDays::TimeOf(day) <= bound) continue;
    merged.push_back(day);
    modified = true;
  }
  for (auto& day : merged) modified |= RemoveReplacedExercises(day);
  std::ranges::sort(merged, std::greater(), WorkDays::TimeOf);
  return {ToJson(merged), modified};
}
