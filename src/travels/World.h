// The countries with their souvenirs and songs, as content/travels lists them. Map, passport and suitcase are all made
// from this one document, so that their names agree.
#pragma once

#include <string>
#include <vector>

#include "core/Constants.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Component.h"

struct MyTravelsCountry {
  std::string key, displayNameKey;
  Constants::Season season = Constants::Season::None;
  Vec2 place;  // from the middle of the map

  std::string DisplayName() const;
  Picture Emblem() const;
};

// On a country of the map, and on its slot in the passport.
class CountryInformation : public Component {
 public:
  MyTravelsCountry data;
  void Awake() override;
  FIELDS(country)

 private:
  std::string country;  // for a layout that stands for one country: its key
};

struct SouvenirInformation {
  std::string key, displayName, countryKey;
  int price = 0;
  std::string season;     // empty: all year
  std::string animation;  // "HarpSA"
};

namespace Travels {

struct Song {
  std::string key, countryKey;
  int price = 0;
  bool winterSong = false;
};

struct World {
  std::vector<MyTravelsCountry> countries;
  std::vector<SouvenirInformation> souvenirs;
  std::vector<Song> songs;

  static World Load();
  MyTravelsCountry Country(const std::string& key) const;  // an unknown one has no key
};

// In stars, for a distance on the map.
int FlightCost(float distance);

}  // namespace Travels
