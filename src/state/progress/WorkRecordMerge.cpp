#include <algorithm>
#include <set>

#include "state/document/CurrentStateManager.h"
#include "state/document/KeptMembers.h"
#include "state/progress/WorkDays.h"
#include "state/progress/WorkRecordManager.h"

static std::set<int64_t> ReplacedExerciseTimes(const std::vector<Json>& exercises) {
  std::set<int64_t> times;
  for (auto& exercise : exercises) {
    for (int64_t time : StateValues::ReadList<int64_t>(exercise[WorkDays::replacedTimes])) times.insert(time);
  }
  return times;
}

// True if an older version of the app has replaced an exercise. That version didn't store the time of the replaced run,
// so we can't recognise that run in the other copy.
static bool HasReplacedExerciseWithoutTime(const std::vector<Json>& exercises) {
  return ReplacedExerciseTimes(exercises).empty() &&
         std::ranges::any_of(exercises, [](const Json& each) { return each.Get("improved", false); });
}

// Returns the exercises that only the other copy of this day has.
static std::vector<Json> MissingExercises(const std::vector<Json>& base, const std::vector<Json>& other) {
  std::set<int64_t> known = ReplacedExerciseTimes(base);
  for (auto& exercise : base) known.insert(WorkDays::TimeOf(exercise));
  std::vector<Json> missing;
  for (auto& exercise : other) {
    int64_t time = WorkDays::TimeOf(exercise);
    if (time >= 1 && !known.contains(time)) missing.push_back(exercise);
  }
  return missing;
}

static void MergeTopics(Json day, const Json& otherDay, std::string_view property) {
  std::vector<int> topics;
  for (auto& list : {day[property], otherDay[property]}) {
    for (int topic : StateValues::ReadList<int>(list)) {
      if (!StateValues::Contains(topics, topic)) topics.push_back(topic);
    }
  }
  if (!topics.empty()) day.Set(property, ToJson(topics));
}

// Returns true if anything was missing.
static bool AddMissingWork(Json day, const Json& otherDay) {
  auto exercises = day["exercises"].Items();
  if (HasReplacedExerciseWithoutTime(exercises)) return false;
  auto missing = MissingExercises(exercises, otherDay["exercises"].Items());
  // For games, only the day's total is known, so we can't tell which points are in both copies. Keep the larger total.
  const bool hasMoreGames = otherDay.Get("pointsOnGames", 0) > day.Get("pointsOnGames", 0);
  if (missing.empty() && !hasMoreGames) return false;
  for (const char* name : {"pointsOnGames", "secondsOnGames"}) {
    if (hasMoreGames) day.Set(name, otherDay[name]);
  }

  exercises.insert(exercises.end(), missing.begin(), missing.end());
  // This copy may still have the first run of an exercise that the child repeated on the other device. Remove that run.
  const std::set<int64_t> replaced = ReplacedExerciseTimes(exercises);
  std::erase_if(exercises, [&](const Json& each) { return replaced.contains(WorkDays::TimeOf(each)); });
  std::ranges::sort(exercises, {}, WorkDays::TimeOf);
  day.Set("exercises", ToJson(exercises));
  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day);
  for (auto property : {"powerUpTopics", "addedExtraTopics", "testsPassedWords"}) MergeTopics(day, otherDay, property);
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

// --- Merging the stars

static int64_t TotalStars(const Json& section) { return section.Get<int64_t>("totalStarsEarned", 0); }

static int64_t StarsOfDaysAfter(const Json& days, int64_t lastDropped) {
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

// Adds the work that only the other copy has, along with its stars, because the child did it on another device. Days
// are dropped after four weeks, but the number of stars earned on each device is kept forever.
bool MergeRules::MergeWorkRecords(Json section, const Json& other, const std::string& member) {
  const int64_t known = TotalStars(section);
  // Stars from older versions of the app aren't counted by device. If one copy has more of them, the other copy may
  // have counted the extra ones by device. Use the smaller number, so that no star counts twice.
  const int64_t uncounted = std::min(known - StarsOfDevices(section), TotalStars(other) - StarsOfDevices(other));
  int64_t earned = known;
  auto [days, changed] = MergeDays(section[member], other[member]);
  if (changed) {
    const int64_t lastDropped = section.Get<int64_t>(WorkDays::lastDropped, 0);
    earned += StarsOfDaysAfter(days, lastDropped) - StarsOfDaysAfter(section[member], lastDropped);
    section.Set(member, days);
  }
  const std::string devices(StateKeys::starsByDevice.property);
  if (other[devices].Size() > 0) changed |= KeepGreaterBySuffix(section.GetOrAddObject(devices), other[devices], "");
  earned = std::max(earned, uncounted + StarsOfDevices(section));
  if (earned <= known) return changed;
  for (const char* stars : {"totalStarsEarned", "points"}) {
    section.Set(stars, section.Get<int64_t>(stars, 0) + earned - known);
  }
  return true;
}
