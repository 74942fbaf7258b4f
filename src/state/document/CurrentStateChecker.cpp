#include "state/document/CurrentStateChecker.h"

#include <iterator>
#include <set>
#include <tuple>

#include "state/document/CurrentStateManager.h"
#include "state/document/KeptAchievements.h"
#include "state/document/KeptMembers.h"
#include "state/progress/Days.h"
#include "state/progress/StreakManager.h"
#include "state/progress/WorkDays.h"

namespace {

using StreakManager::SharedStreak;
using StreakManager::sharedStreaks;

std::set<int64_t> DaysOfWork(const Json& document, const SharedStreak& shared) {
  std::set<int64_t> days;
  for (const StateSection product : shared.products) {
    for (const Json& day : document[product.Name()]["workDuringWeek"].Items()) {
      if (day["exercises"].Size() > 0) days.insert(WorkDays::TimeOf(day) / Days::length);
    }
  }
  return days;
}

// Returns how many more days of work `copy` has than `other`. Only recent days count, because newer copies drop old
// ones.
int CompareDaysOfWork(const Json& copy, const Json& other, const SharedStreak& shared) {
  // Copies keep 28 days. But if it's already tomorrow on the other device, it has dropped the first of them.
  constexpr int comparedDays = 27;
  const int64_t firstRecentDay = Days::Today() - (comparedDays - 1);
  auto countRecentDays = [&](const Json& document) {
    const std::set<int64_t> days = DaysOfWork(document, shared);
    return std::distance(days.lower_bound(firstRecentDay), days.end());
  };
  return int(countRecentDays(copy) - countRecentDays(other));
}

// Returns the last day with work, or 0 if the streak was reset.
int64_t LastDay(const Json& streak) {
  const bool wasReset = streak.Get("currentStreak", 0) <= 0;
  return wasReset ? 0 : streak.Get<int64_t>("workLastDone", 0);
}

// The two copies of a streak.
struct StreakCopies {
  const SharedStreak& shared;
  Json device, server;   // the "universal" sections
  int moreWorkOnDevice;  // how many more days of work the device's copy has than the server's

  int64_t deviceLastDay = LastDay(device[shared.name]);
  int64_t serverLastDay = LastDay(server[shared.name]);

  bool IsDeviceLater() const { return deviceLastDay > serverLastDay; }
  bool WasResetInOne() const { return (deviceLastDay == 0) != (serverLastDay == 0); }
  // If only one copy has reset the streak, that is the earlier one, because its last day is 0.
  bool HasEarlierMoreWork() const { return IsDeviceLater() ? moreWorkOnDevice < 0 : moreWorkOnDevice > 0; }

  // These return null if neither copy has more than the other.
  Json Later() const {
    if (deviceLastDay == serverLastDay) return {};
    return IsDeviceLater() ? device : server;
  }
  Json WithMoreWork() const {
    if (moreWorkOnDevice == 0) return {};
    return moreWorkOnDevice > 0 ? device : server;
  }
};

// Called if only one copy has reset the streak. Perhaps that copy only didn't know about recent work on the other
// device, so the streak goes on, unless the copy that reset it has more days of work. If the streak can't go on today
// anyway, returns false, because keeping it would tell the child about the loss a second time.
bool GoesOnDespiteReset(const StreakCopies& copies) {
  const bool isResetRight = copies.HasEarlierMoreWork();
  const Json copyWithStreak = copies.Later();
  return !isResetRight &&
         StreakManager::CanContinue(copyWithStreak[copies.shared.name], copyWithStreak[copies.shared.savers]);
}

// Returns the copy whose savers are right, or null if we can't tell. Children earn and spend savers by working, so it's
// usually the copy with more days of work. The number of stars doesn't help here, because the stars may come from
// products with another streak.
Json CopyWithRightSavers(const StreakCopies& copies, const Json& combinedStreak) {
  // A reset also clears the number of bridged days, so we can't compare that.
  if (copies.WasResetInOne()) return copies.WithMoreWork();

  // An offline device may have spent a saver on days when the child worked on another device. The copy with the right
  // number of bridged days hasn't spent that saver.
  const int bridgedDays = combinedStreak.Get("inactiveDays", 0);
  const bool deviceMatches = copies.device[copies.shared.name].Get("inactiveDays", 0) == bridgedDays;
  const bool serverMatches = copies.server[copies.shared.name].Get("inactiveDays", 0) == bridgedDays;
  if (deviceMatches != serverMatches) return deviceMatches ? copies.device : copies.server;

  // The bridged days don't tell the copies apart.
  return copies.moreWorkOnDevice != 0 ? copies.WithMoreWork() : copies.Later();
}

// A streak and its savers, merged from both copies. If either is null, the copy that wins "universal" keeps its own.
struct CombinedStreak {
  Json streak, savers;
  bool hasChanged = false;

  void WriteTo(Json universal, const SharedStreak& shared) const {
    if (streak.IsObject()) universal.Set(shared.name, streak);
    if (savers.IsObject()) universal.Set(shared.savers, savers);
  }
};

CombinedStreak CombineStreaks(const StreakCopies& copies) {
  const auto& [name, saversName, products] = copies.shared;
  const bool isOnDevice = copies.device.Has(name);
  const bool isOnServer = copies.server.Has(name);
  if (!isOnDevice || !isOnServer) {
    // Only one copy has this streak. For example, the maths and English apps may each have started a streak offline.
    const Json& onlyCopy = isOnDevice ? copies.device : copies.server;
    return {.streak = onlyCopy[name], .savers = onlyCopy[saversName], .hasChanged = isOnServer};
  }

  const Json deviceStreak = copies.device[name];
  const Json serverStreak = copies.server[name];
  // An offline sign-in merges a copy with itself. Don't combine the streaks then, because that would cut them short if
  // the clock is behind.
  if (deviceStreak == serverStreak) return {};

  const auto [combined, hasChanged] = StreakManager::CompareAndCombineStreaks(deviceStreak, serverStreak);
  if (copies.WasResetInOne() && GoesOnDespiteReset(copies)) {
    const Json later = copies.Later();
    return {.streak = later[name], .savers = later[saversName], .hasChanged = hasChanged};
  }
  const Json copyWithSavers = CopyWithRightSavers(copies, combined);
  return {.streak = combined, .savers = copyWithSavers[saversName], .hasChanged = hasChanged};
}

// If both have the same number of stars, the copy that has spent more is ahead. The timestamp alone can't tell, because
// a laptop saves again when it wakes up, even if the child has since bought something on a tablet.
bool IsServerAhead(const Json& device, const Json& server) {
  auto progress = [](const Json& section) {
    return std::tuple(section.Get<int64_t>("totalStarsEarned", 0), Achievements::StarsSpent(section),
                      section.Get<int64_t>("saveTimestampUnix", 0));
  };
  return progress(server) > progress(device);
}

bool MergeSection(Json device, const Json& server, const std::string& section) {
  if (!server[section].IsObject()) return false;
  if (!device[section].IsObject()) {
    device.Set(section, server[section]);
    return true;
  }
  const bool serverWins = IsServerAhead(device[section], server[section]);
  const Json other = serverWins ? device[section] : server[section];  // must be read before the next line replaces it
  if (serverWins) device.Set(section, server[section]);
  const bool hasMore = KeptMembers::Keep(device[section], other);
  // Give the merged section a new timestamp, so that a device that still has the incomplete copy doesn't overwrite it
  // when the app closes there.
  if (hasMore) CurrentStateManager::UpdateSaveTimestamp(device[section]);
  return serverWins || hasMore;
}

// Once all days are merged, extends the streak back over the days of work just before it. An offline device may have
// restarted the streak, because it didn't know about work on other devices. Returns true if the streak got longer.
bool LengthenStreak(const Json& merged, const SharedStreak& shared) {
  const std::set<int64_t> days = DaysOfWork(merged, shared);
  Json streak = merged["universal"][shared.name];
  const int length = streak.Get("currentStreak", 0);
  const int64_t start = streak.Get<int64_t>("start", 0);
  int daysBefore = 0;
  while (days.contains(start - daysBefore - 1)) ++daysBefore;
  if (length == 0 || daysBefore == 0) return false;
  streak.Set("start", start - daysBefore);
  streak.Set("currentStreak", length + daysBefore);
  return true;
}

}  // namespace

std::pair<Json, bool> CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(
    Json deviceCurrentState, const Json& serverCurrentState) {
  if (!deviceCurrentState.IsObject() || !serverCurrentState.IsObject()) return {deviceCurrentState, false};
  bool changed = false;

  // Combine the streaks first, because MergeSection may replace one copy of them.
  std::vector<CombinedStreak> streaks;
  for (const SharedStreak& shared : sharedStreaks) {
    const int moreWorkOnDevice = CompareDaysOfWork(deviceCurrentState, serverCurrentState, shared);
    streaks.push_back(
        CombineStreaks({shared, deviceCurrentState["universal"], serverCurrentState["universal"], moreWorkOnDevice}));
    changed |= streaks.back().hasChanged;
  }

  for (auto section : {"universal", "maths", "tables", "english", "spell"}) {
    changed |= MergeSection(deviceCurrentState, serverCurrentState, section);
  }

  for (size_t i = 0; i < streaks.size(); ++i) streaks[i].WriteTo(deviceCurrentState["universal"], sharedStreaks[i]);
  for (const SharedStreak& shared : sharedStreaks) changed |= LengthenStreak(deviceCurrentState, shared);
  return {deviceCurrentState, changed};
}
