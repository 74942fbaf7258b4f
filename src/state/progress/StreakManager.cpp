#include "state/progress/StreakManager.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"
#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakSaverManager.h"

namespace StreakManager {

const std::string& StreakKey() { return streakKey.at(size_t(BuildSettings::Instance->productId)); }

std::pair<StateSection, StateSection> StreakSections() {
  if (StreakKey() == "streakMaths") return {"maths", "tables"};
  return {"english", "spell"};
}

static void StoreStreak(const Json& streak) { CurrentStateManager::SetJsonProperty(StreakKey(), streak, "universal"); }

void ResetStreak() {
  int64_t today = Days::Today();
  StoreStreak(Json::Object({{"currentStreak", 0},
                            {"lastCheckedForRestore", today},
                            {"resetStreakRequired", false},
                            {"start", today},
                            {"workLastDone", today - 1},
                            {"inactiveDays", 0}}));
  StreakSaverManager::ResetInactivity();
}

// If the streak ends in the future, moves it back to today, because it couldn't grow until then. The clock was probably
// ahead. But if the streak has already started, and savers haven't bridged any future days, it's more likely that
// today's clock is behind, so the streak doesn't change. Because the clock may be wrong, only call this when an
// exercise is counted.
static void ClampToToday(Json& streak) {
  const int today = int(Days::Today()), start = streak.Get("start", 0), last = streak.Get("workLastDone", 0);
  const int bridged = last > today ? StreakSaverManager::RemoveInactiveDaysSince(today) : 0;
  if (bridged == 0 && start <= today) return;
  streak.Set("start", std::min(start, today));
  streak.Set("workLastDone", std::min(last, today));
  streak.Set("inactiveDays", std::max(0, streak.Get("inactiveDays", 0) - bridged));
}

// True if the clock is years behind, as on an offline tablet after a flat battery. The streak must then stay as it is,
// because it would be lost if it were moved back to that year.
static bool IsFromBeforeClockReset(const Json& streak) {
  constexpr int64_t earliest = ToUnixSeconds(MakeDateTime(2025, 1, 1)) / Days::length;
  return Days::Today() < earliest && streak.Get<int64_t>("workLastDone", 0) >= earliest;
}

Json GetStreakData() {
  Json streak = CurrentStateManager::GetJsonProperty(StreakKey(), "universal");
  if (!streak.IsObject()) {
    ResetStreak();
    streak = CurrentStateManager::GetJsonProperty(StreakKey(), "universal", Json::Object());
  }
  if (!streak.Has("start") && streak.Has("workLastDone")) {
    streak.Set("start", streak.Get("workLastDone", 0) - streak.Get("currentStreak", 0) + 1);
  }
  return streak;
}

static int DaysSinceLastWork(const Json& streak) { return int(Days::Today()) - streak.Get("workLastDone", 0); }

int GetDaysSinceLastWork() { return DaysSinceLastWork(GetStreakData()); }

bool IsYesterdaysWork() { return GetDaysSinceLastWork() == 2 && GetStreakData().Get("currentStreak", 0) > 1; }

// One missed day can be made up for, unless the streak is only one day long.
static bool IsBroken(const Json& streak) {
  return DaysSinceLastWork(streak) > (streak.Get("currentStreak", 0) == 1 ? 1 : 2);
}

static bool CanBeSaved(const Json& streak, const Json& savers) {
  const int length = streak.Get("currentStreak", 0);
  // The app may have been closed before the learning zone handed out a saver that was earned.
  const bool hasSaver = savers.Get("streakSaversRemaining", 0) > 0 || savers.Get("isStreakSaverEarned", false);
  // A short streak is only saved if the child has activated the saver.
  const bool isWorthIt = length > 2 || (length > 0 && savers.Get("streakSaverActive", false));
  return hasSaver && isWorthIt && DaysSinceLastWork(streak) <= StreakSaverManager::maximumStreakSaverDays;
}

bool CanContinue(const Json& streak, const Json& savers) { return !IsBroken(streak) || CanBeSaved(streak, savers); }

int GetCurrentStreak() {
  Json streak = GetStreakData();
  int length = streak.Get("currentStreak", 0), lastDay = streak.Get("workLastDone", 0);
  bool broken = IsBroken(streak);
  StreakSaverManager::SetSavingStreak(broken && CanBeSaved(streak, StreakSaverManager::StreakSaverData()));
  if (broken && !StreakSaverManager::SavingStreak()) {
    // Losing a streak of one day isn't worth a message, unless the child had activated a saver. That saver has now
    // expired, and the learning zone uses it up when it shows the message.
    StreakSaverManager::SetStreakReset(length > 1 || (length == 1 && StreakSaverManager::StreakSaverActive()));
    ResetStreak();
    return 0;
  }
  if (!streak.Has("start")) return std::max(0, length);
  return std::max(0, lastDay - streak.Get("start", 0) - streak.Get("inactiveDays", 0) + 1);
}

static void SetStreakMessage(bool isYesterdaysWork, int streakWithThisDay, int length, int longestBefore) {
  using namespace SceneParameters;
  if (isYesterdaysWork) {
    mainMenuMessageType = "streakSaved";
    mainMenuMessage = Format(Terms::messageYouSavedYourStreak(), streakWithThisDay, streakWithThisDay + 1);
  } else if (mainMenuMessageType == "tableMastered" || mainMenuMessageType == "beltUnlocked") {
    return;  // keep this message, because it's more special than a longer streak
  } else if (length > longestBefore) {
    mainMenuMessageType = "newStreakRecord";
    mainMenuMessage = Terms::messageThatsANewRecord();
  } else {
    mainMenuMessageType = length >= 3 ? "onAXDayStreak" : "";
    mainMenuMessage = Format(Terms::messageYoureOnAXDayStreak(), streakWithThisDay);
  }
}

// Returns the longest streak before this update.
static int UpdateStreakRecords(int length) {
  auto [first, second] = StreakSections();
  int longest = std::max(RecordManager::GetRecord<int>("longestStreak", first),
                         RecordManager::GetRecord<int>("longestStreak", second));
  for (auto& section : {first, second}) RecordManager::UpdateRecord("longestStreak", length, false, section);
  for (auto& section : {first, second}) RecordManager::UpdateRecord("currentStreak", length, true, section);
  return longest;
}

// `streak` doesn't include this exercise yet.
static Json BridgeGapOrRestart(Json streak, int day, bool isYesterdaysWork) {
  int lastDay = streak.Get("workLastDone", 0);
  bool gap = lastDay >= 1 && day - lastDay > 1;
  bool restart = !isYesterdaysWork && streak.Get("resetStreakRequired", false);
  if (StreakSaverManager::SavingStreak()) {
    StreakSaverManager::UpdateStreakWithInactiveDays();
  } else if (gap || restart) {
    ResetStreak();
  }
  return GetStreakData();
}

static void AddExerciseToStreak(bool isYesterdaysWork) {
  int day = int(Days::Today()) - (isYesterdaysWork ? 1 : 0);
  GetCurrentStreak();  // updates SavingStreak(), because days may have passed since the exercise began
  Json streak = GetStreakData();
  if (IsFromBeforeClockReset(streak)) return;
  ClampToToday(streak);
  streak = BridgeGapOrRestart(streak, day, isYesterdaysWork);
  int before = streak.Get("currentStreak", 0);
  int withThisDay = day - (streak.Get("start", 0) + streak.Get("inactiveDays", 0)) + 1;
  int length = std::max({1, before, withThisDay});

  int longestBefore = UpdateStreakRecords(length);
  if (before < length) {
    SetStreakMessage(isYesterdaysWork, withThisDay, length, longestBefore);
    streak.Set("currentStreak", length);
  }
  streak.Set("workLastDone", std::max(streak.Get("workLastDone", 0), day));
  StoreStreak(streak);
}

Task<void> UpdateStreak(bool isYesterdaysWork) {
  if (CurrentStateManager::currentState.IsNull()) co_return;
  AddExerciseToStreak(isYesterdaysWork);
  for (std::string badge : {"STREAK", "WEEKENDSTREAK", "WEEKDAYSTREAK"}) {
    co_await AppHooks::UpdateBadgeProgress(badge);
  }
}

void SetStreakToResetAfterNextExercise() {
  Json streak = GetStreakData();
  streak.Set("resetStreakRequired", true);
  StoreStreak(streak);
}

// --- Merging two copies of one streak

struct StreakDays {
  int start = 0, last = 0, inactive = 0;

  explicit StreakDays(const Json& streak)
      : start(streak.Get("start", 0)), last(streak.Get("workLastDone", 0)), inactive(streak.Get("inactiveDays", 0)) {}
};

static Json MakeStreak(int start, int last, int inactive) {
  return Json::Object({{"currentStreak", last - start - inactive + 1},
                       {"workLastDone", last},
                       {"lastCheckedForRestore", last},
                       {"start", start},
                       {"resetStreakRequired", false},
                       {"inactiveDays", inactive}});
}

std::pair<Json, bool> CompareAndCombineStreaks(const Json& existingStreak, const Json& newStreak) {
  for (auto& streak : {existingStreak, newStreak}) {
    if (!streak.Has("start") || !streak.Has("workLastDone")) return {};
  }
  StreakDays here(existingStreak), there(newStreak);
  int today = int(Days::Today());
  bool anyBeforeToday = std::min({here.start, here.last, there.start, there.last}) < today;
  int inactive = anyBeforeToday ? there.inactive : 0;
  int hereStart = std::min(today, here.start), hereLast = std::min(today, here.last);
  int thereStart = std::min(today, there.start), thereLast = std::min(today, there.last);

  if (hereStart == thereStart) {
    // The copies may differ in how many days were bridged by savers. The one that ends later knows best, but it may
    // include days on which the child worked on the other device. So limit it to the number from the other copy, plus
    // the days between the two ends.
    const int between = std::max(0, std::abs(hereLast - thereLast) - 1);
    const int bridged = hereLast > thereLast ? std::min(here.inactive, inactive + between)
                                             : std::min(inactive, here.inactive + between);
    return {MakeStreak(hereStart, std::max(hereLast, thereLast), bridged),
            here.last < there.last || bridged < here.inactive};
  }
  if (hereLast == thereLast) {
    // Keep the longer streak, with the number of days that its own savers have bridged.
    const bool isHereLonger = hereStart + here.inactive < thereStart + inactive;
    return {isHereLonger ? MakeStreak(hereStart, hereLast, here.inactive) : MakeStreak(thereStart, hereLast, inactive),
            true};
  }
  // If one streak starts during the other, or on the day after it, and ends later, join them.
  bool thereGoesOn = there.start >= hereStart && thereStart <= hereLast + 1 && here.last < there.last;
  if (thereGoesOn) return {MakeStreak(hereStart, thereLast, inactive), true};
  bool hereGoesOn = here.start >= thereStart && there.last < hereLast && hereStart <= thereLast + 1;
  if (hereGoesOn) return {MakeStreak(thereStart, hereLast, inactive), true};

  if (here.last < there.last) return {MakeStreak(thereStart, thereLast, inactive), true};
  return {existingStreak.Copy(), false};
}

}  // namespace StreakManager
