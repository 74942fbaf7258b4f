#include "state/document/Achievements.h"

#include <algorithm>

#include "engine/values/JsonRecords.h"
#include "state/progress/RecordManager.h"

namespace {

using IsBetter = bool (*)(const Json& there, const Json& here);

// One that can be earned again is taken away at times. Its history stays.
bool IsEarnedMoreOften(const Json& there, const Json& here) {
  auto timesEarned = [](const Json& badge) {
    return std::max<size_t>(badge.Has("achieved"), badge["achievedHistory"].Size());
  };
  return timesEarned(there) > timesEarned(here);
}

bool IsBetterRecord(const Json& there, const Json& here) {
  const std::string id = there.Get("recordID", "");
  const int value = there.Get("value", 0);
  return value > 0 && id != "currentStreak" && RecordManager::IsBetter(id, value, here.Get("value", 0));
}

bool KeepEntries(Json section, const Json& other, std::string_view list, const char* id, IsBetter isBetter) {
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

bool KeepMasteredTables(const Json& section, const Json& other) {
  const std::string_view name = StateKeys::timesTablesData.property, rated = StateKeys::tablesRatedTimestamp.property;
  if (section[rated] != other[rated]) return false;
  Json tables = section[name];
  bool changed = false;
  for (const auto& [table, there] : other[name].Members()) {
    if (!tables.IsObject() || !there.Get("mastered", false) || tables[table].Get("mastered", false)) continue;
    tables.Set(table, there);
    changed = true;
  }
  if (changed) Achievements::UnlockTablesWhenNoneIsLeft(tables, true);
  return changed;
}

bool KeepGameLevels(Json section, const Json& other) {
  bool changed = false;
  for (const auto& [name, level] : other.Members()) {
    if (!name.ends_with("HighestLevel") && name != "currentLevelHungryDonkey") continue;
    if (level.As(0) <= section.Get(name, 0)) continue;
    section.Set(name, level);
    changed = true;
  }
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

bool IsUsedUp(const Json& section, const Json& other, const std::string& thing) {
  if (Achievements::IsWinterTreat(thing)) return false;
  auto isIn = [&](const Json& copy) {
    return std::ranges::count(copy["consumablesPurchased"].Items(), Json(thing)) > 0;
  };
  return isIn(section) || isIn(other);
}

// What the child has bought, the countries it has paid to visit, and the calendar's doors that it has opened.
bool KeepBelongings(Json section, const Json& other) {
  if (HasTakenGiftsAway(section, other)) return false;
  const bool hasGifts = section["adventDoors"].Size() > 0;
  bool changed = false;
  for (const char* name :
       {"accessoriesPurchased", "songsOwned", "souvenirsPurchased", "countriesVisited", "adventDoors"}) {
    if (section.Has(name) && !section[name].IsObject()) continue;
    Json owned = section[name].IsObject() ? section[name].Copy() : Json::Object();
    const size_t known = owned.Size();
    for (const auto& [key, value] : other[name].Members()) {
      if (!owned.Has(key) && !IsUsedUp(section, other, key)) owned.Set(key, value);
    }
    if (owned.Size() == known) continue;
    section.Set(name, owned);
    changed = true;
  }
  if (other.Get("jukeboxOwned", false) && !section.Get("jukeboxOwned", false)) {
    section.Set("jukeboxOwned", true);
    changed = true;
  }
  // It was switched on for a whole day.
  if (const int day = other.Get("dayJukeboxActivated", 0); day > section.Get("dayJukeboxActivated", 0)) {
    section.Set("dayJukeboxActivated", day);
    changed = true;
  }
  // Without the other copy's mark, its new gifts would be taken away as last winter's.
  if (changed && !hasGifts) {
    for (const auto& [name, value] : other.Members()) {
      if (name.starts_with("adventRemoved")) section.Set(name, value);
    }
  }
  return changed;
}

// What each copy has spent alone can't be told apart: the greater sum counts. When only used-up things are missing,
// their stars come back.
void PayForBelongings(Json section, const Json& other) {
  const int64_t unpaid = std::max<int64_t>(0, Achievements::StarsSpent(other) - Achievements::StarsSpent(section));
  section.Set("points", std::max<int64_t>(0, section.Get<int64_t>("points", 0) - unpaid));
}

}  // namespace

bool Achievements::IsWinterTreat(std::string_view thing) {
  return thing == "candyCane" || thing == "gingerbreadMan" || thing == "christmasCracker";
}

int64_t Achievements::StarsSpent(const Json& section) {
  const int64_t earned = section.Get<int64_t>("totalStarsEarned", 0);
  return std::max<int64_t>(0, earned - section.Get<int64_t>("points", earned));
}

bool Achievements::Keep(Json section, const Json& other) {
  bool changed = KeepMasteredTables(section, other);
  changed |= KeepEntries(section, other, "badges", "id", IsEarnedMoreOften);
  changed |= KeepEntries(section, other, "records", "recordID", IsBetterRecord);
  changed |= KeepGameLevels(section, other);
  if (KeepBelongings(section, other)) {
    PayForBelongings(section, other);
    changed = true;
  }
  return changed;
}
