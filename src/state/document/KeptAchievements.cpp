#include "state/document/KeptAchievements.h"

#include <algorithm>

#include "engine/values/JsonRecords.h"
#include "state/document/KeptMembers.h"
#include "state/progress/RecordManager.h"

namespace {

using IsBetter = bool (*)(const Json& there, const Json& here);

// Replaces entries with the other copy's if those are better, and adds those that are missing here. `id` is the member
// that identifies an entry.
bool MergeEntries(Json section, const Json& other, const std::string& list, const char* id, IsBetter isBetter) {
  std::vector<Json> entries = section[list].Items();
  bool hasChanged = false;
  for (const Json& there : other[list].Items()) {
    const auto here = std::ranges::find(entries, there[id], [=](const Json& entry) { return entry[id]; });
    const bool isMissing = here == entries.end();
    if (!isBetter(there, isMissing ? Json() : *here)) continue;
    if (isMissing) entries.push_back(there);
    else *here = there;
    hasChanged = true;
  }
  if (hasChanged) section.Set(list, ToJson(entries));
  return hasChanged;
}

// Returns true for things that run out after a while, such as food. "consumablesPurchased" lists all of these that the
// child has ever had, including those that have run out.
bool RunsOut(const Json& section, const Json& other, const std::string& thing) {
  if (Achievements::IsWinterTreat(thing)) return false;
  auto isListedIn = [&](const Json& copy) {
    return std::ranges::count(copy["consumablesPurchased"].Items(), Json(thing)) > 0;
  };
  return isListedIn(section) || isListedIn(other);
}

Json ObjectIn(const Json& section, const std::string& member) {
  return section[member].IsObject() ? section[member].Copy() : Json::Object();
}

}  // namespace

bool Achievements::IsWinterTreat(std::string_view thing) {
  return thing == "candyCane" || thing == "gingerbreadMan" || thing == "christmasCracker";
}

int64_t Achievements::StarsSpent(const Json& section) {
  const int64_t earned = section.Get<int64_t>("totalStarsEarned", 0);
  return std::max<int64_t>(0, earned - section.Get<int64_t>("points", earned));
}

// --- Merging two copies

// Some badges can be lost and earned again, so the copy that has earned a badge more often wins. Each badge keeps its
// history.
bool MergeRules::MergeBadges(Json section, const Json& other, const std::string& badges) {
  return MergeEntries(section, other, badges, "id", [](const Json& there, const Json& here) {
    auto timesEarned = [](const Json& badge) {
      return std::max<size_t>(badge.Has("achieved"), badge["achievedHistory"].Size());
    };
    return timesEarned(there) > timesEarned(here);
  });
}

bool MergeRules::KeepBetterRecords(Json section, const Json& other, const std::string& records) {
  return MergeEntries(section, other, records, "recordID", [](const Json& there, const Json& here) {
    const std::string id = there.Get("recordID", "");
    const int value = there.Get("value", 0);
    const bool isBestValue = id != "currentStreak";  // this one also goes down, so a greater value may just be older
    return isBestValue && value > 0 && RecordManager::IsBetter(id, value, here.Get("value", 0));
  });
}

bool MergeRules::AddMasteredTables(Json section, const Json& other, const std::string& member) {
  // A new rating restarts all tables, so those mastered before it no longer count.
  const std::string_view rated = StateKeys::tablesRatedTimestamp.property;
  const bool wasRestartedInOneCopy = section[rated] != other[rated];
  if (wasRestartedInOneCopy) return false;

  Json tables = section[member];
  if (!tables.IsObject()) return false;
  bool hasChanged = false;
  for (const auto& [number, otherTable] : other[member].Members()) {
    const bool isOnlyMasteredThere = otherTable.Get("mastered", false) && !tables[number].Get("mastered", false);
    if (!isOnlyMasteredThere) continue;
    tables.Set(number, otherTable);
    hasChanged = true;
  }
  if (hasChanged) Achievements::UnlockTablesIfAllMasteredOrLocked(tables, /*justMastered=*/true);
  return hasChanged;
}

bool MergeRules::AddMissingBelongings(Json section, const Json& other, const std::string& member) {
  if (section.Has(member) && !section[member].IsObject()) return false;
  Json owned = ObjectIn(section, member);
  const size_t countBefore = owned.Size();
  for (const auto& [thing, value] : other[member].Members()) {
    // If something that runs out is missing here, it has probably run out since.
    const bool isMissing = !owned.Has(thing) && !RunsOut(section, other, thing);
    if (isMissing) owned.Set(thing, value);
  }
  if (owned.Size() == countBefore) return false;
  section.Set(member, owned);
  return true;
}

// Potions get used up, so a copy that has more of one left may just be older. Only take its number if it has bought
// more potions, or if this copy doesn't have that potion at all.
bool MergeRules::MergePotions(Json section, const Json& other, const std::string& member) {
  // Also takes over the greater number of bought potions.
  const bool hasBoughtMore = KeepGreater(section, other, std::string(StateKeys::potionsPurchasedCount.property));
  Json owned = ObjectIn(section, member);
  bool hasChanged = hasBoughtMore;
  for (const auto& [potion, uses] : other[member].Members()) {
    const bool hasMoreLeft = uses.As(0) > owned.Get(potion, 0);
    const bool isReliable = hasBoughtMore || !owned.Has(potion);
    if (!hasMoreLeft || !isReliable) continue;
    owned.Set(potion, uses);
    hasChanged = true;
  }
  if (hasChanged) section.Set(member, owned);
  return hasChanged;
}
