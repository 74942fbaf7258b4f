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
  const SharedStreak& streak = *std::ranges::find(sharedStreaks, StreakKey(), &SharedStreak::name);
  return {streak.products[0], streak.products[1]};
}

static void StoreStreak(const Json& streak) { CurrentStateManager::SetJsonProperty(StreakKey(), streak, "universal"); }

void ResetStreak() {
  const int64_t today = Days::Today();
  const int64_t yesterday = today - 1;
  StoreStreak(Json::Object({{"currentStreak", 0},
                            {"lastCheckedForRestore", today},
                            {"resetStreakRequired", false},
                            {"start", today},
                            {"workLastDone", yesterday},
                            {"inactiveDays", 0}}));
  StreakSaverManager::ResetInactivity();
}

// If the streak ends in the future, moves it back to today, because it couldn't grow until then. The clock was probably
// ahead. But if the streak has already started, and savers haven't bridged any future days, it's more likely that
// today's clock is behind, so the streak doesn't change. Because the clock may be wrong, only call this when an
// exercise is counted.
static void ClampToToday(Json& streak) {
  const int today = int(Days::Today());
  const int start = streak.Get("start", 0);
  const int lastDay = streak.Get("workLastDone", 0);
  int bridgedFutureDays = 0;
  if (lastDay > today) bridgedFutureDays = StreakSaverManager::RemoveInactiveDaysSince(today);
  const bool isPlausible = start <= today && bridgedFutureDays == 0;
  if (isPlausible) return;

  streak.Set("start", std::min(start, today));
  streak.Set("workLastDone", std::min(lastDay, today));
  streak.Set("inactiveDays", std::max(0, streak.Get("inactiveDays", 0) - bridgedFutureDays));
}

// True if the clock is years behind, as on an offline tablet after a flat battery. The streak must then stay as it is,
// because it would be lost if it were moved back to that year.
static bool IsFromBeforeClockReset(const Json& streak) {
  constexpr int64_t earliest = ToUnixSeconds(MakeDateTime(2025, 1, 1)) / Days::length;
  return Days::Today() < earliest && streak.Get<int64_t>("workLastDone", 0) >= earliest;
}

// Some stored streaks only have a length and a last day.
static void AddMissingStart(Json streak) {
  const bool isMissing = !streak.Has("start") && streak.Has("workLastDone");
  if (!isMissing) return;
  const int lastDay = streak.Get("workLastDone", 0);
  streak.Set("start", lastDay - streak.Get("currentStreak", 0) + 1);
}

Json GetStreakData() {
  Json streak = CurrentStateManager::GetJsonProperty(StreakKey(), "universal");
  if (!streak.IsObject()) {
    ResetStreak();
    streak = CurrentStateManager::GetJsonProperty(StreakKey(), "universal", Json::Object());
  }
  AddMissingStart(streak);
  return streak;
}

static int DaysSinceLastWork(const Json& streak) { return int(Days::Today()) - streak.Get("workLastDone", 0); }

int GetDaysSinceLastWork() { return DaysSinceLastWork(GetStreakData()); }

bool IsYesterdaysWork() {
  const bool hasMissedOnlyYesterday = GetDaysSinceLastWork() == 2;
  return hasMissedOnlyYesterday && GetStreakData().Get("currentStreak", 0) > 1;
}

// One missed day can be made up for, unless the streak is only one day long.
static bool IsBroken(const Json& streak) {
  const int maxDaysSinceLastWork = streak.Get("currentStreak", 0) == 1 ? 1 : 2;
  return DaysSinceLastWork(streak) > maxDaysSinceLastWork;
}

static bool CanBeSaved(const Json& streak, const Json& savers) {
  const int length = streak.Get("currentStreak", 0);
  // The app may have been closed before the learning zone handed out a saver that was earned.
  const bool hasSaver = savers.Get("streakSaversRemaining", 0) > 0 || savers.Get("isStreakSaverEarned", false);
  // A short streak is only saved if the child has activated the saver.
  const bool isWorthIt = length > 2 || (length > 0 && savers.Get("streakSaverActive", false));
  const bool isInTime = DaysSinceLastWork(streak) <= StreakSaverManager::maximumStreakSaverDays;
  return hasSaver && isWorthIt && isInTime;
}

bool CanContinue(const Json& streak, const Json& savers) { return !IsBroken(streak) || CanBeSaved(streak, savers); }

// Resets the streak. If it's worth a message, the learning zone tells the child.
static void EndLostStreak(int length) {
  // Losing a streak of one day isn't worth a message, unless the child had activated a saver. That saver has now
  // expired, and the learning zone uses it up when it shows the message.
  const bool isWorthMessage = length > 1 || (length == 1 && StreakSaverManager::StreakSaverActive());
  StreakSaverManager::SetStreakReset(isWorthMessage);
  ResetStreak();
}

// If too many days have passed since the last work, marks the streak to be saved by a saver, or resets it. Returns true
// if it was reset.
static bool SaveOrResetIfBroken(const Json& streak) {
  const bool isBroken = IsBroken(streak);
  const bool canBeSaved = isBroken && CanBeSaved(streak, StreakSaverManager::StreakSaverData());
  StreakSaverManager::SetSavingStreak(canBeSaved);
  const bool isLost = isBroken && !StreakSaverManager::SavingStreak();  // also if savers are turned off
  if (isLost) EndLostStreak(streak.Get("currentStreak", 0));
  return isLost;
}

// Returns the streak's length if `day` is the last day with work.
static int LengthUpTo(int day, const Json& streak) {
  return day - (streak.Get("start", 0) + streak.Get("inactiveDays", 0)) + 1;
}

int GetCurrentStreak() {
  const Json streak = GetStreakData();
  const bool wasReset = SaveOrResetIfBroken(streak);
  if (wasReset) return 0;
  const int length =
      streak.Has("start") ? LengthUpTo(streak.Get("workLastDone", 0), streak) : streak.Get("currentStreak", 0);
  return std::max(0, length);
}

static void SetStreakMessage(bool isYesterdaysWork, int length, bool isRecord) {
  std::string& type = SceneParameters::mainMenuMessageType;
  std::string& message = SceneParameters::mainMenuMessage;
  const bool hasMoreSpecialMessage = type == "tableMastered" || type == "beltUnlocked";
  if (isYesterdaysWork) {
    type = "streakSaved";
    message = Format(Terms::messageYouSavedYourStreak(), length, length + 1);  // if the child also works today
  } else if (hasMoreSpecialMessage) {
    return;
  } else if (isRecord) {
    type = "newStreakRecord";
    message = Terms::messageThatsANewRecord();
  } else {
    type = length >= 3 ? "onAXDayStreak" : "";
    message = Format(Terms::messageYoureOnAXDayStreak(), length);
  }
}

static int LongestStreakOnRecord() {
  const auto [first, second] = StreakSections();
  return std::max(RecordManager::GetRecord<int>("longestStreak", first),
                  RecordManager::GetRecord<int>("longestStreak", second));
}

static void UpdateStreakRecords(int length) {
  const auto [first, second] = StreakSections();
  for (auto& section : {first, second}) {
    RecordManager::UpdateRecord("longestStreak", length, /*alwaysUpdate=*/false, section);
    RecordManager::UpdateRecord("currentStreak", length, /*alwaysUpdate=*/true, section);
  }
}

// Prepares the stored streak for work on `day`. If days are missing, a saver bridges them, or the streak starts again.
// It also starts again if that was decided earlier.
static void BridgeGapOrRestart(int day, bool isYesterdaysWork) {
  const bool canSaverBridgeGap = StreakSaverManager::SavingStreak();  // only true if days are missing
  if (canSaverBridgeGap) return StreakSaverManager::UpdateStreakWithInactiveDays();

  const Json streak = GetStreakData();
  const int lastDay = streak.Get("workLastDone", 0);
  const bool hasLastDay = lastDay >= 1;
  const bool hasGap = hasLastDay && day - lastDay > 1;
  const bool mustRestart = !isYesterdaysWork && streak.Get("resetStreakRequired", false);
  if (hasGap || mustRestart) ResetStreak();
}

// Counts `day` as a day with work. There must be no gap before it.
static void AddDayToStreak(int day, bool isYesterdaysWork) {
  Json streak = GetStreakData();
  const int lengthBefore = streak.Get("currentStreak", 0);
  const int lengthWithThisDay = LengthUpTo(day, streak);
  // Work never makes a streak shorter, even if `day` is before its last day because the clock is behind. Yesterday's
  // work may even be before its first day, if the streak had to start again today.
  const int length = std::max({1, lengthBefore, lengthWithThisDay});
  const bool isRecord = length > LongestStreakOnRecord();
  UpdateStreakRecords(length);

  if (length > lengthBefore) {
    SetStreakMessage(isYesterdaysWork, lengthWithThisDay, isRecord);
    streak.Set("currentStreak", length);
  }
  streak.Set("workLastDone", std::max(streak.Get("workLastDone", 0), day));
  StoreStreak(streak);
}

static void AddExerciseToStreak(bool isYesterdaysWork) {
  const int day = int(Days::Today()) - (isYesterdaysWork ? 1 : 0);
  SaveOrResetIfBroken(GetStreakData());  // days may have passed since the exercise began
  Json streak = GetStreakData();
  if (IsFromBeforeClockReset(streak)) return;

  ClampToToday(streak);
  BridgeGapOrRestart(day, isYesterdaysWork);
  AddDayToStreak(day, isYesterdaysWork);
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

static bool HasDays(const Json& streak) { return streak.Has("start") && streak.Has("workLastDone"); }

// The days of one copy. Days after today count as today, because the clock was probably ahead.
struct StreakDays {
  int storedStart, storedLast;  // may be after today
  int start, last, inactive;

  StreakDays(const Json& streak, int today)
      : storedStart(streak.Get("start", 0)),
        storedLast(streak.Get("workLastDone", 0)),
        start(std::min(today, storedStart)),
        last(std::min(today, storedLast)),
        inactive(streak.Get("inactiveDays", 0)) {}

  bool IsFromTodayOn(int today) const { return storedStart >= today && storedLast >= today; }
  // Returns true if the other streak begins during this one, or on the day after it, and ends later.
  bool IsContinuedBy(const StreakDays& other) const {
    return start < other.start && other.start <= last + 1 && last < other.last;
  }
};

static Json MakeStreak(int start, int last, int inactive) {
  return Json::Object({{"currentStreak", last - start - inactive + 1},
                       {"workLastDone", last},
                       {"lastCheckedForRestore", last},
                       {"start", start},
                       {"resetStreakRequired", false},
                       {"inactiveDays", inactive}});
}

// Returns how many days were bridged by savers. The copies may differ in this. The one that ends later knows best, but
// it may include days on which the child worked on the other device. So its number is limited to that of the other
// copy, plus the days between the two ends.
static int CombineInactiveDays(const StreakDays& here, const StreakDays& there) {
  const int daysBetweenEnds = std::max(0, std::abs(here.last - there.last) - 1);
  if (here.last > there.last) return std::min(here.inactive, there.inactive + daysBetweenEnds);
  return std::min(there.inactive, here.inactive + daysBetweenEnds);
}

std::pair<Json, bool> CompareAndCombineStreaks(const Json& existingStreak, const Json& newStreak) {
  if (!HasDays(existingStreak) || !HasDays(newStreak)) return {};
  const int today = int(Days::Today());
  const StreakDays here(existingStreak, today);
  const StreakDays there(newStreak, today);
  const bool bothBeginToday = here.IsFromTodayOn(today) && there.IsFromTodayOn(today);
  if (bothBeginToday) {
    // There can't be any days without work yet.
    const bool hasChanged = here.storedLast < there.storedLast || here.inactive > 0;
    return {MakeStreak(today, today, /*inactive=*/0), hasChanged};
  }

  if (here.start == there.start) {
    const int inactive = CombineInactiveDays(here, there);
    const bool hasChanged = here.storedLast < there.storedLast || inactive < here.inactive;
    return {MakeStreak(here.start, std::max(here.last, there.last), inactive), hasChanged};
  }
  if (here.last == there.last) {
    // Keep the longer streak, with the number of days that its own savers have bridged.
    const bool isHereLonger = here.start + here.inactive < there.start + there.inactive;
    const StreakDays& longer = isHereLonger ? here : there;
    return {MakeStreak(longer.start, longer.last, longer.inactive), true};
  }

  // Join the streaks if they meet. Otherwise, keep the later one.
  if (here.IsContinuedBy(there)) return {MakeStreak(here.start, there.last, there.inactive), true};
  if (there.IsContinuedBy(here)) return {MakeStreak(there.start, here.last, there.inactive), true};
  if (there.last > here.last) return {MakeStreak(there.start, there.last, there.inactive), true};
  return {existingStreak.Copy(), false};
}

}  // namespace StreakManager
