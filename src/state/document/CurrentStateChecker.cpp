#include "state/document/CurrentStateChecker.h"

#include <algorithm>
#include <array>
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

struct SharedStreak {
  const char *name, *savers;
  std::array<const char*, 2> products;
};
constexpr SharedStreak sharedStreaks[] = {{"streakMaths", "streakSaverMaths", {"maths", "tables"}},
                                          {"streakEnglish", "streakSaverEnglish", {"english", "spell"}}};

std::set<int64_t> DaysOfWork(const Json& document, const SharedStreak& shared) {
  std::set<int64_t> days;
  for (const char* product : shared.products) {
    for (const Json& day : document[product]["workDuringWeek"].Items()) {
      if (day["exercises"].Size() > 0) days.insert(WorkDays::TimeOf(day) / Days::length);
    }
  }
  return days;
}

// Returns how many more days of work `copy` has than `other`. Only recent days count, because newer copies drop old
// ones.
int CompareDaysOfWork(const Json& copy, const Json& other, const SharedStreak& shared) {
  const std::set<int64_t> here = DaysOfWork(copy, shared), there = DaysOfWork(other, shared);
  const int64_t first = Days::Today() - 26;
  auto recent = [=](const std::set<int64_t>& days) { return std::distance(days.lower_bound(first), days.end()); };
  return int(recent(here) - recent(there));
}

// Returns 0 if the streak was reset.
int64_t LastDay(const Json& streak) {
  return streak.Get("currentStreak", 0) > 0 ? streak.Get<int64_t>("workLastDone", 0) : 0;
}

// Merges the streaks of both copies, before any section is replaced. Children earn and spend streak savers by working,
// so the savers usually come from the copy with more days of work. The number of stars doesn't help here, because the
// stars may come from products with another streak.
struct CombinedStreaks {
  std::vector<std::pair<std::string, Json>> streaks;
  bool changed = false;

  CombinedStreaks(const Json& device, const Json& server) {
    for (const SharedStreak& shared : sharedStreaks) {
      Combine(device["universal"], server["universal"], shared, CompareDaysOfWork(device, server, shared));
    }
  }
  void WriteTo(Json universal) const {
    for (auto& [name, streak] : streaks) {
      if (streak.IsObject()) universal.Set(name, streak);
    }
  }

 private:
  void Combine(const Json& device, const Json& server, const SharedStreak& shared, int moreWork) {
    const auto& [name, savers, products] = shared;
    if (!device.Has(name) || !server.Has(name)) {
      // Only one copy has this streak. For example, the maths and English apps may each have started a streak offline.
      // Keep it now, because its copy may be replaced below.
      const Json& known = device.Has(name) ? device : server;
      for (const char* each : {name, savers}) streaks.emplace_back(each, known[each]);
      changed |= server.Has(name);
      return;
    }
    // An offline sign-in merges a copy with itself. Don't combine the streaks then, because that would cut them short
    // if the clock is behind.
    if (device[name] == server[name]) return;
    auto [combined, differs] = StreakManager::CompareAndCombineStreaks(device[name], server[name]);
    changed |= differs;
    const int64_t here = LastDay(device[name]), there = LastDay(server[name]);
    const Json& later = here > there ? device : server;
    if ((here == 0) != (there == 0)) {
      // One copy has reset the streak, perhaps only because it didn't know about recent work on the other device. So
      // keep the streak, unless the copy that reset it has more days of work, or the streak can't go on today anyway.
      // If it can't, keeping it would tell the child about the loss a second time.
      const bool isLostForGood = here > there ? moreWork < 0 : moreWork > 0;
      if (!isLostForGood && StreakManager::CanContinue(later[name], later[savers])) {
        streaks.emplace_back(name, later[name]);
        streaks.emplace_back(savers, later[savers]);
        return;
      }
      streaks.emplace_back(name, combined);
      if (moreWork != 0) streaks.emplace_back(savers, moreWork > 0 ? device[savers] : server[savers]);
      return;
    }
    streaks.emplace_back(name, combined);
    // An offline device may have spent a saver on days when the child worked on another device. The copy with the right
    // number of bridged days hasn't spent that saver, so take its savers.
    auto isCorrect = [&](const Json& copy) {
      return copy[name].Get("inactiveDays", 0) == combined.Get("inactiveDays", 0);
    };
    if (isCorrect(device) != isCorrect(server)) {
      streaks.emplace_back(savers, isCorrect(device) ? device[savers] : server[savers]);
    } else if (moreWork != 0) {
      streaks.emplace_back(savers, moreWork > 0 ? device[savers] : server[savers]);
    } else if (here != there) {
      streaks.emplace_back(savers, later[savers]);
    }
  }
};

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
  int more = 0;
  while (days.contains(start - more - 1)) ++more;
  if (length == 0 || more == 0) return false;
  streak.Set("start", start - more);
  streak.Set("currentStreak", length + more);
  return true;
}

}  // namespace

std::pair<Json, bool> CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(
    Json deviceCurrentState, const Json& serverCurrentState) {
  if (!deviceCurrentState.IsObject() || !serverCurrentState.IsObject()) return {deviceCurrentState, false};
  const CombinedStreaks streaks(deviceCurrentState, serverCurrentState);
  bool changed = streaks.changed;
  for (auto section : {"universal", "maths", "tables", "english", "spell"}) {
    changed |= MergeSection(deviceCurrentState, serverCurrentState, section);
  }
  streaks.WriteTo(deviceCurrentState["universal"]);
  for (const SharedStreak& shared : sharedStreaks) changed |= LengthenStreak(deviceCurrentState, shared);
  return {deviceCurrentState, changed};
}
