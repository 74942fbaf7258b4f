#include "state/document/KeptAchievements.h"

#include <algorithm>

#include "engine/values/JsonRecords.h"
#include "state/document/KeptMembers.h"
#include "state/progress/RecordManager.h"

namespace {

using IsBetter = bool (*)(const Json& there, const Json& here);

bool MergeEntries(Json section, const Json& other, const std::string& list, const char* id, IsBetter isBetter) {
  std::vector<Json> entries = section[list].Items();
  bool changed = false;
  for (const Json& there : other[list].Items()) {
    auto here = std::ranges::find(entries, there[id], [=](const Json& entry) { return entry[id]; });
    if (!isBetter(there, here == entries.end() ? Json() : *here)) continue;
    if (here == entries.end()) entries.push_back(there);
    else *here = there;
    changed = true;
  }
  if (changed) section.Set(list, ToJson(entries));
  return changed;
}

bool IsUsedUp(const Json& section, const Json& other, const std::string& thing) {
  if (Achievements::IsWinterTreat(thing)) return false;
  auto isIn = [&](const Json& copy) {
    return std::ranges::count(copy["consumablesPurchased"].Items(), Json(thing)) > 0;
  };
  return isIn(section) || isIn(other);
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
    return value > 0 && id != "currentStreak" && RecordManager::IsBetter(id, value, here.Get("value", 0));
  });
}

bool MergeRules::AddMasteredTables(Json section, const Json& other, const std::string& member) {
  const std::string_view rated = StateKeys::tablesRatedTimestamp.property;
  if (section[rated] != other[rated]) return false;
  Json tables = section[member];
  bool changed = false;
  for (const auto& [table, there] : other[member].Members()) {
    if (!tables.IsObject() || !there.Get("mastered", false) || tables[table].Get("mastered", false)) continue;
    tables.Set(table, there);
    changed = true;
  }
  if (changed) Achievements::UnlockTablesIfAllMasteredOrLocked(tables, true);
  return changed;
}

bool MergeRules::AddMissingBelongings(Json section, const Json& other, const std::string& member) {
  if (section.Has(member) && !section[member].IsObject()) return false;
  Json owned = ObjectIn(section, member);
  const size_t known = owned.Size();
  for (const auto& [thing, value] : other[member].Members()) {
    if (!owned.Has(thing) && !IsUsedUp(section, other, thing)) owned.Set(thing, value);
  }
  if (owned.Size() == known) return false;
  section.Set(member, owned);
  return true;
}

// Potions get used up, so a copy that has more of one left may just be older. Only take its number if it has bought
// more potions, or if this copy doesn't have that potion at all.
bool MergeRules::MergePotions(Json section, const Json& other, const std::string& member) {
  const bool hasBoughtMore = KeepGreater(section, other, std::string(StateKeys::potionsPurchasedCount.property));
  Json owned = ObjectIn(section, member);
  bool changed = hasBoughtMore;
  for (const auto& [potion, uses] : other[member].Members()) {
    if (uses.As(0) <= owned.Get(potion, 0) || (owned.Has(potion) && !hasBoughtMore)) continue;
    owned.Set(potion, uses);
    changed = true;
  }
  if (changed) section.Set(member, owned);
  return changed;
}
