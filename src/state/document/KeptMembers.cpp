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

// The copy with more stars wins, and supplies every member not listed here. Streaks aren't listed, because two products
// share each streak, and merging it needs the days of work in both: see CurrentStateChecker.cpp. If a guest turns out
// to be a child of the family, the same rules apply, but the two copies' stars are added together: see GuestWork.cpp.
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
  auto latestFlag = [](const Json& copy) {
    std::string latest;  // such as "adventRemoved2025"
    for (const auto& [name, value] : copy.Members()) {
      if (name.starts_with("adventRemoved")) latest = std::max(latest, name);
    }
    return latest;
  };
  return latestFlag(section) > latestFlag(other);
}

// Copies the flag that says that last winter's gifts have been removed.
void CopyGiftFlags(Json section, const Json& other) {
  for (const auto& [name, value] : other.Members()) {
    if (name.starts_with("adventRemoved")) section.Set(name, value);
  }
}

// Some purchases may be in both copies, but we can't tell which. So the child pays as much as the copy that has spent
// more.
void ChargeForNewThings(Json section, const Json& other) {
  const int64_t unpaid = std::max<int64_t>(0, Achievements::StarsSpent(other) - Achievements::StarsSpent(section));
  section.Set("points", std::max<int64_t>(0, section.Get<int64_t>("points", 0) - unpaid));
}

bool MergeBelongings(Json section, const Json& other) {
  if (HasTakenGiftsAway(section, other)) return false;
  const bool hadGifts = section["adventDoors"].Size() > 0;
  const bool hasNewThings = ApplyMergeRules(belongings, section, other);
  if (!hasNewThings) return false;  // if `section` only lacks used-up things, the child doesn't pay for them

  // If all gifts are from `other`, its flags tell which winter's gifts have been removed there. Without these flags,
  // the new gifts would be removed, too. But if `section` already had gifts, they may be last winter's, and with the
  // flags from `other`, they would never be removed.
  if (!hadGifts) CopyGiftFlags(section, other);
  ChargeForNewThings(section, other);
  return true;
}

}  // namespace

bool KeptMembers::Keep(Json section, const Json& other) {
  const bool hasReachedMore = ApplyMergeRules(keptMembers, section, other);
  const bool hasMoreBelongings = MergeBelongings(section, other);
  return hasReachedMore || hasMoreBelongings;
}

// --- Simple rules

bool MergeRules::KeepGreater(Json section, const Json& other, const std::string& member) {
  const bool isGreater = other.Get<int64_t>(member, 0) > section.Get<int64_t>(member, 0);
  if (isGreater) section.Set(member, other[member]);
  return isGreater;
}

bool MergeRules::KeepGreaterBySuffix(Json section, const Json& other, const std::string& ending) {
  bool hasChanged = false;
  for (const auto& [name, value] : other.Members()) {
    if (name.ends_with(ending)) hasChanged |= KeepGreater(section, other, name);
  }
  return hasChanged;
}

bool MergeRules::KeepLatestChoice(Json section, const Json& other, const std::string& member) {
  const bool isLater = KeepGreater(section, other, member + "Timestamp");
  if (isLater) section.Set(member, other[member]);
  return isLater;
}
