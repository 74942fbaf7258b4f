#include <algorithm>
#include <set>

#include "state/document/CurrentStateManager.h"
#include "state/document/KeptMembers.h"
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

static std::pair<Json, bool> MergeDays(const Json& base, const Json& other) {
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
  for (auto& day : merged) modified |= WorkRecordManager::RemoveReplacedExercises(day);
  std::ranges::sort(merged, std::greater(), WorkDays::TimeOf);
  return {ToJson(merged), modified};
}

std::pair<Json, bool> WorkRecordManager::CompareAndMergeWorkRecords(const Json& baseCurrentState,
                                                                    const Json& currentStateToCompareAgainst,
                                                                    const std::string& productName) {
  return MergeDays(baseCurrentState[productName]["workDuringWeek"],
                   currentStateToCompareAgainst[productName]["workDuringWeek"]);
}

// --- The stars of both copies

static int64_t TotalOf(const Json& section) { return section.Get<int64_t>("totalStarsEarned", 0); }

static int64_t StarsOfDays(const Json& days, int64_t lastDropped) {
  int64_t stars = 0;
  for (const Json& day : WorkRecordManager::TrimWorkRecords(days.Items())) {
    if (WorkDays::TimeOf(day) > lastDropped) stars += day.Get("points", 0);
  }
  return stars;
}

static int64_t StarsOfDevices(const Json& section) {
  int64_t stars = 0;
  for (const auto& [device, count] : section[StateKeys::starsByDevice.property].Members()) stars += count.As(0);
  return stars;
}

// The work that the other copy knows alone, with its stars: the child has them from another device. Days are let go
// after four weeks, but what each device has given is counted for good.
bool MergeRules::AllWork(Json section, const Json& other, const std::string& member) {
  const int64_t known = TotalOf(section);
  // Stars that no device has counted are those of older versions of the app. The copy that has more of them may have
  // them from devices that the other one has counted.
  const int64_t uncounted = std::min(known - StarsOfDevices(section), TotalOf(other) - StarsOfDevices(other));
  int64_t earned = known;
  auto [days, changed] = MergeDays(section[member], other[member]);
  if (changed) {
    const int64_t lastDropped = section.Get<int64_t>(WorkDays::lastDropped, 0);
    earned += StarsOfDays(days, lastDropped) - StarsOfDays(section[member], lastDropped);
    section.Set(member, days);
  }
  const std::string devices(StateKeys::starsByDevice.property);
  if (other[devices].Size() > 0) changed |= GreaterOfAllSuch(section.GetOrAddObject(devices), other[devices], "");
  earned = std::max(earned, uncounted + StarsOfDevices(section));
  if (earned <= known) return changed;
  for (const char* stars : {"totalStarsEarned", "points"}) {
    section.Set(stars, section.Get<int64_t>(stars, 0) + earned - known);
  }
  return true;
}
