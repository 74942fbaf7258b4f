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

// True if an older version of the app has replaced an exercise. That version didn't store the time of the replaced run.
static bool HasReplacedExerciseWithoutTime(const std::vector<Json>& exercises) {
  if (!ReplacedExerciseTimes(exercises).empty()) return false;
  return std::ranges::any_of(exercises, [](const Json& each) { return each.Get("improved", false); });
}

// Returns the exercises that only the other copy of this day has.
static std::vector<Json> MissingExercises(const std::vector<Json>& base, const std::vector<Json>& other) {
  std::set<int64_t> knownTimes = ReplacedExerciseTimes(base);
  for (auto& exercise : base) knownTimes.insert(WorkDays::TimeOf(exercise));
  std::vector<Json> missing;
  for (auto& exercise : other) {
    const int64_t time = WorkDays::TimeOf(exercise);
    const bool hasTime = time >= 1;  // a run that was replaced no longer has one
    if (hasTime && !knownTimes.contains(time)) missing.push_back(exercise);
  }
  return missing;
}

// Gives `day` the topics of both copies, each of them once.
static void MergeTopics(Json day, const Json& otherDay, std::string_view property) {
  std::vector<int> topics;
  for (const Json& list : {day[property], otherDay[property]}) {
    for (int topic : StateValues::ReadList<int>(list)) {
      if (!StateValues::Contains(topics, topic)) topics.push_back(topic);
    }
  }
  if (!topics.empty()) day.Set(property, ToJson(topics));
}

// For games, only the day's total is known, so we can't tell which points are in both copies. Returns true if the other
// copy's total was larger.
static bool KeepLargerGameTotal(Json day, const Json& otherDay) {
  const bool isOtherLarger = otherDay.Get("pointsOnGames", 0) > day.Get("pointsOnGames", 0);
  if (!isOtherLarger) return false;
  for (const char* name : {"pointsOnGames", "secondsOnGames"}) day.Set(name, otherDay[name]);
  return true;
}

static std::vector<Json> JoinExercises(std::vector<Json> exercises, const std::vector<Json>& missing) {
  exercises.insert(exercises.end(), missing.begin(), missing.end());
  // This copy may still have the first run of an exercise that the child repeated on the other device. Remove that run.
  const std::set<int64_t> replacedTimes = ReplacedExerciseTimes(exercises);
  std::erase_if(exercises, [&](const Json& each) { return replacedTimes.contains(WorkDays::TimeOf(each)); });
  std::ranges::sort(exercises, {}, WorkDays::TimeOf);
  return exercises;
}

// Returns true if anything was missing.
static bool AddMissingWork(Json day, const Json& otherDay) {
  const std::vector<Json> exercises = day["exercises"].Items();
  // The other copy may still have the replaced run. We couldn't recognise it there, and would count its stars twice.
  if (HasReplacedExerciseWithoutTime(exercises)) return false;
  const std::vector<Json> missing = MissingExercises(exercises, otherDay["exercises"].Items());
  const bool hasMoreGames = KeepLargerGameTotal(day, otherDay);
  if (missing.empty() && !hasMoreGames) return false;

  day.Set("exercises", ToJson(JoinExercises(exercises, missing)));
  WorkRecordManager::CalculateWorkRecordPropertiesFromExercises(day);
  for (auto property : {"powerUpTopics", "addedExtraTopics", "testsPassedWords"}) MergeTopics(day, otherDay, property);
  return true;
}

// Adds what the other copy knows about the same days. Returns true if that was anything new.
static bool MergeSharedDays(const std::vector<Json>& days, const std::vector<Json>& otherDays) {
  bool hasChanged = false;
  for (const Json& day : days) {
    const auto otherDay = std::ranges::find(otherDays, WorkDays::TimeOf(day), WorkDays::TimeOf);
    if (otherDay != otherDays.end()) hasChanged |= AddMissingWork(day, *otherDay);
  }
  return hasChanged;
}

// Returns the days that only the other copy has.
static std::vector<Json> MissingDays(const std::vector<Json>& days, const std::vector<Json>& otherDays) {
  std::set<int64_t> knownTimes;
  for (const Json& day : days) knownTimes.insert(WorkDays::TimeOf(day));
  std::vector<Json> missing;
  for (const Json& day : otherDays) {
    if (!knownTimes.contains(WorkDays::TimeOf(day))) missing.push_back(day);
  }
  return missing;
}

// Returns the merged list, and true if it differs from `base`, apart from days that are too old to keep.
static std::pair<Json, bool> MergeDays(const Json& base, const Json& other) {
  constexpr int maxDays = 29;  // the next save drops the oldest one again: see TrimWorkRecords
  if (!base.IsList() || !other.IsList()) return {};
  const int64_t lastOutdatedDay = Days::TodayStart() - maxDays * Days::length;
  auto isOutdated = [=](const Json& day) { return WorkDays::TimeOf(day) <= lastOutdatedDay; };

  std::vector<Json> merged = base.Items();
  const std::vector<Json> otherDays = other.Items();
  bool hasChanged = MergeSharedDays(merged, otherDays);
  std::vector<Json> missing = MissingDays(merged, otherDays);
  std::erase_if(merged, isOutdated);
  std::erase_if(missing, isOutdated);
  merged.insert(merged.end(), missing.begin(), missing.end());
  hasChanged |= !missing.empty();

  for (auto& day : merged) hasChanged |= WorkRecordManager::RemoveReplacedExercises(day);
  std::ranges::sort(merged, std::greater(), WorkDays::TimeOf);
  return {ToJson(merged), hasChanged};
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

// Returns the stars that aren't counted by device, because they are from older versions of the app. If one copy has
// more of them, the other copy may have counted the extra ones by device. Returns the smaller number, so that no star
// counts twice.
static int64_t StarsWithoutDevice(const Json& section, const Json& other) {
  return std::min(TotalStars(section) - StarsOfDevices(section), TotalStars(other) - StarsOfDevices(other));
}

// Returns how many stars the merged days have that `section` hasn't counted yet.
static int64_t NewStarsOfDays(const Json& section, const Json& daysBefore, const Json& mergedDays) {
  const int64_t lastDropped = section.Get<int64_t>(WorkDays::lastDropped, 0);  // earlier days are already counted
  return StarsOfDaysAfter(mergedDays, lastDropped) - StarsOfDaysAfter(daysBefore, lastDropped);
}

// Keeps the greater number of stars for each device. Returns true if the other copy had a greater one.
static bool KeepGreaterStarsOfDevices(Json section, const Json& other) {
  const std::string_view devices = StateKeys::starsByDevice.property;
  const Json otherStars = other[devices];
  if (otherStars.Size() == 0) return false;

  const Json stars = section.GetOrAddObject(devices);
  bool hasChanged = false;
  for (const auto& [device, count] : otherStars.Members()) {
    hasChanged |= MergeRules::KeepGreater(stars, otherStars, device);
  }
  return hasChanged;
}

// Adds the work that only the other copy has, along with its stars, because the child did it on another device. The new
// stars are counted twice, by day and by device, and the larger number is added to the total. Days are dropped after
// four weeks, but the number of stars earned on each device is kept forever.
//
// For example, a child has 100 stars from a phone, and then earns 10 more there and 20 on a tablet. The tablet's copy
// has 120 stars: {phone: 100, tablet: 20}. Merged with the phone's copy, it has {phone: 110, tablet: 20}, so 130.
bool MergeRules::MergeWorkRecords(Json section, const Json& other, const std::string& member) {
  const int64_t totalBefore = TotalStars(section);
  const int64_t starsWithoutDevice = StarsWithoutDevice(section, other);

  int64_t newStarsByDays = 0;
  auto [days, hasChanged] = MergeDays(section[member], other[member]);
  if (hasChanged) {
    newStarsByDays = NewStarsOfDays(section, section[member], days);
    section.Set(member, days);
  }

  hasChanged |= KeepGreaterStarsOfDevices(section, other);
  const int64_t newStarsByDevices = starsWithoutDevice + StarsOfDevices(section) - totalBefore;

  const int64_t newStars = std::max(newStarsByDays, newStarsByDevices);
  if (newStars <= 0) return hasChanged;
  for (const char* stars : {"totalStarsEarned", "points"}) {
    section.Set(stars, section.Get<int64_t>(stars, 0) + newStars);
  }
  return true;
}
