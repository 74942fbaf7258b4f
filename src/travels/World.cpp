#include "travels/World.h"

#include <algorithm>
#include <cmath>

#include "core/Util.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/fields/FieldValues.h"
#include "localisation/ILocalizationManager.h"

COMPONENT(CountryInformation)

void CountryInformation::Awake() {
  if (!country.empty()) data = Travels::World::Load().Country(country);
}

std::string MyTravelsCountry::DisplayName() const { return ILocalizationManager::GetTranslation(displayNameKey); }

Picture MyTravelsCountry::Emblem() const { return Assets::LoadPicture("travels/emblem_" + key); }

Travels::World Travels::World::Load() {
  const Json document = Util::LoadJsonAsObjectTree("MyTravels", 0);
  World world;
  for (const Json& entry : document["countries"].Items()) {
    MyTravelsCountry country{.key = entry.Get("key", ""),
                             .displayNameKey = entry.Get("displayNameKey", ""),
                             .place = {entry.Get("x", 0.f), entry.Get("y", 0.f)}};
    ParseFieldValue(entry.Get("season", "None"), country.season);
    world.countries.push_back(country);
  }
  for (const Json& entry : document["souvenirs"].Items()) {
    world.souvenirs.push_back({entry.Get("key", ""), entry.Get("displayName", ""), entry.Get("countryKey", ""),
                               entry.Get("price", 0), entry.Get("season", ""), entry.Get("animation", "")});
  }
  for (const Json& entry : document["songs"].Items()) {
    world.songs.push_back(
        {entry.Get("key", ""), entry.Get("countryKey", ""), entry.Get("price", 0), entry.Get("winterSong", false)});
  }
  return world;
}

MyTravelsCountry Travels::World::Country(const std::string& key) const {
  auto found = std::ranges::find(countries, key, &MyTravelsCountry::key);
  return found == countries.end() ? MyTravelsCountry() : *found;
}

int Travels::FlightCost(float distance) {
  constexpr float distanceForTenStars = 64.1f;
  constexpr int minCost = 20, maxCost = 150;
  const int tens = int(std::floor(distance / distanceForTenStars + 0.5f));
  return std::clamp(tens * 10, minCost, maxCost);
}
