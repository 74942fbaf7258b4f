#include "state/document/KeptMembers.h"

#include <algorithm>
#include <span>

#include "state/document/KeptAchievements.h"

namespace {

using namespace MergeRules;

struct KeptMember {
  const char* name;
  Rule* rule;
};

// The copy with more stars wins, and supplies every member not listed here. Streaks aren't listed, because merging them
// needs the days of two products: see CurrentStateChecker.cpp. If a guest turns out to be a child of the family, the
// same rules apply, but the two copies' stars are added together: see GuestWork.cpp.
constexpr KeptMember keptMembers[] = {
    {"workDuringWeek", MergeWorkRecords},  // also merges "starsByDevice", "totalStarsEarned" and "points"
    {"lastExerciseCompletedTimestamp", KeepGreater},

    {"kelvraAge", KeepDecisiveLevel},  // also merges the test that gave this level, and the lessons since
    {"timesTablesData", AddMasteredTables},

    {"badges", MergeBadges},
    {"records", KeepBetterRecords},
    {"HighestLevel", KeepGreaterBySuffix},  // all members with this ending: the levels reached in games
    {"currentLevelHungryDonkey", KeepGreater},

    {"countryCode", KeepLatestChoice},
};

// What the child has bought. If the merge adds anything, the child also pays for it: see MergeBelongings.
constexpr KeptMember belongings[] = {
    {"accessoriesPurchased", AddMissingBelongings},
    {"songsOwned", AddMissingBelongings},
    {"souvenirsPurchased", AddMissingBelongings},
    {"countriesVisited", AddMissingBelongings},
    {"adventDoors", AddMissingBelongings},
    {"potionsOwned", MergePotions},  // also merges "potionsPurchasedCount"
    {"jukeboxOwned", KeepGreater},
    {"dayJukeboxActivated", KeepGreater},  // the last day that the child has paid for
};

bool ApplyMergeRules(std::span<const KeptMember> members, const Json& section, const Json& other) {
  bool changed = false;
  for (const auto& [name, rule] : members) changed |= rule(section, other, name);
  return changed;
}

// Returns true if winter gifts, which are removed each spring, are already gone from `section`, but not from `other`.
bool HasTakenGiftsAway(const Json& section, const Json& other) {
  auto lastTime = [](const Json& copy) {
    std::string last;
    for (const auto& [name, value] : copy.Members()) {
      if (name.starts_with("adventRemoved")) last = std::max(last, name);
    }
    return last;
  };
  return lastTime(section) > lastTime(other);
}

bool MergeBelongings(Json section, const Json& other) {
  if (HasTakenGiftsAway(section, other)) return false;
  const bool hasGifts = section["adventDoors"].Size() > 0;
  if (!ApplyMergeRules(belongings, section, other)) return false;
  // Also copy the "last winter's gifts removed" flag, or the new gifts would be removed as well.
  for (const auto& [name, value] : other.Members()) {
    if (!hasGifts && name.starts_with("adventRemoved")) section.Set(name, value);
  }
  // Some purchases may be in both copies, but we can't tell which. So the child pays as much as the copy that has spent
  // more. If only used-up things are missing in `section`, ApplyMergeRules has returned false, and the child doesn't
  // pay for them.
  const int64_t unpaid = std::max<int64_t>(0, Achievements::StarsSpent(other) - Achievements::StarsSpent(section));
  section.Set("points", std::max<int64_t>(0, section.Get<int64_t>("points", 0) - unpaid));
  return true;
}

}  // namespace

bool KeptMembers::Keep(Json section, const Json& other) {
  const bool hasReachedMore = ApplyMergeRules(keptMembers, section, other);
  return MergeBelongings(section, other) || hasReachedMore;
}

// --- Simple rules

bool MergeRules::KeepGreater(Json section, const Json& other, const std::string& member) {
  if (other.Get<int64_t>(member, 0) <= section.Get<int64_t>(member, 0)) return false;
  section.Set(member, other[member]);
  return true;
}

bool MergeRules::KeepGreaterBySuffix(Json section, const Json& other, const std::string& ending) {
  bool changed = false;
  for (const auto& [name, value] : other.Members())
    changed |= name.ends_with(ending) && KeepGreater(section, other, name);
  return changed;
}

bool MergeRules::KeepLatestChoice(Json section, const Json& other, const std::string& member) {
  const std::string time = member + "Timestamp";
  if (!KeepGreater(section, other, time)) return false;
  section.Set(member, other[member]);
  return true;
}
