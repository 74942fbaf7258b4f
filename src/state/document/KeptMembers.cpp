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

// The copy with more stars goes on, and whatever doesn't stand here is as that copy has it. Only the streaks stand
// elsewhere, as they need the days of two products: CurrentStateChecker.cpp. A guest who joins its family's child keeps
// the same, but what was counted apart adds up: GuestWork.cpp.
constexpr KeptMember keptMembers[] = {
    {"workDuringWeek", AllWork},  // with "starsByDevice", and so "totalStarsEarned" and "points"
    {"lastExerciseCompletedTimestamp", Greater},

    {"kelvraAge", LevelThatCounts},  // with its test and its lessons
    {"timesTablesData", MasteredTables},

    {"badges", EarnedMoreOften},
    {"records", BetterRecords},
    {"HighestLevel", GreaterOfAllSuch},  // in the games
    {"currentLevelHungryDonkey", Greater},

    {"countryCode", ChosenLast},
};

// What the child has paid for. Its price is kept, too.
constexpr KeptMember belongings[] = {
    {"accessoriesPurchased", UnknownThings},
    {"songsOwned", UnknownThings},
    {"souvenirsPurchased", UnknownThings},
    {"countriesVisited", UnknownThings},
    {"adventDoors", UnknownThings},
    {"potionsOwned", BoughtPotions},  // with "potionsPurchasedCount"
    {"jukeboxOwned", Greater},
    {"dayJukeboxActivated", Greater},  // it was switched on for the whole day
};

bool KeepAll(std::span<const KeptMember> members, const Json& section, const Json& other) {
  bool changed = false;
  for (const auto& [name, rule] : members) changed |= rule(section, other, name);
  return changed;
}

// In spring, the winter's gifts are taken away. A copy from before still has them.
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

bool KeepBelongings(Json section, const Json& other) {
  if (HasTakenGiftsAway(section, other)) return false;
  const bool hasGifts = section["adventDoors"].Size() > 0;
  if (!KeepAll(belongings, section, other)) return false;
  // Without the other copy's mark, its new gifts would be taken away as last winter's.
  for (const auto& [name, value] : other.Members()) {
    if (!hasGifts && name.starts_with("adventRemoved")) section.Set(name, value);
  }
  // What each copy has spent alone can't be told apart: the greater sum counts. When only used-up things are missing,
  // their stars come back.
  const int64_t unpaid = std::max<int64_t>(0, Achievements::StarsSpent(other) - Achievements::StarsSpent(section));
  section.Set("points", std::max<int64_t>(0, section.Get<int64_t>("points", 0) - unpaid));
  return true;
}

}  // namespace

bool KeptMembers::Keep(Json section, const Json& other) {
  const bool hasReachedMore = KeepAll(keptMembers, section, other);
  return KeepBelongings(section, other) || hasReachedMore;
}

// --- Plain rules

bool MergeRules::Greater(Json section, const Json& other, const std::string& member) {
  if (other.Get<int64_t>(member, 0) <= section.Get<int64_t>(member, 0)) return false;
  section.Set(member, other[member]);
  return true;
}

bool MergeRules::GreaterOfAllSuch(Json section, const Json& other, const std::string& ending) {
  bool changed = false;
  for (const auto& [name, value] : other.Members()) changed |= name.ends_with(ending) && Greater(section, other, name);
  return changed;
}

bool MergeRules::ChosenLast(Json section, const Json& other, const std::string& member) {
  const std::string time = member + "Timestamp";
  if (!Greater(section, other, time)) return false;
  section.Set(member, other[member]);
  return true;
}
