#include "travels/TravelRecord.h"

#include <algorithm>

#include "engine/values/Log.h"
#include "state/document/CurrentStateManager.h"

namespace Travels {

static Json StoredObject(std::string_view name) {
  Json stored = CurrentStateManager::GetJsonProperty(name, section);
  return stored.IsObject() ? stored : Json::Object();
}

Json CountriesVisited() { return StoredObject("countriesVisited"); }
Json SouvenirsPurchased() { return StoredObject("souvenirsPurchased"); }

std::optional<DateTime> DateOfVisit(const Json& visit) {
  const int64_t year10000 = ToUnixSeconds(MakeDateTime(10000, 1, 1));
  const std::optional<int64_t> seconds = visit["date"].ToInt64();
  const bool isValid = seconds && *seconds >= 0 && *seconds < year10000;
  if (!isValid) return std::nullopt;
  return FromUnixSeconds(*seconds);
}

void LogUnknownEntries(const World& world) {
  for (const auto& [key, visit] : CountriesVisited().Members()) {
    const bool isKnown = !world.Country(key).key.empty();
    if (!isKnown) Log::Warning("The map has no country {}", key);
    else if (!DateOfVisit(visit)) Log::Warning("The visit to {} has no date", key);
  }
  for (const auto& [key, value] : SouvenirsPurchased().Members()) {
    const bool isKnown = std::ranges::count(world.souvenirs, key, &SouvenirInformation::key) > 0;
    if (!isKnown) Log::Warning("The suitcase has no souvenir {}", key);
  }
}

}  // namespace Travels
