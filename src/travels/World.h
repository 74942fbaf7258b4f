// The countries with their souvenirs and songs, from content/travels. The map, the passport and the suitcase are all
// made from this document, so that their names agree.
#pragma once

#include <string>
#include <vector>

#include "core/Constants.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Component.h"

struct MyTravelsCountry {
  std::string key, displayNameKey;
  Constants::Season season = Constants::Season::None;
  Vec2 place;  // relative to the centre of the map

  std::string DisplayName() const;
  Picture Emblem() const;
};

// Added to each country on the map, and to its slot in the passport.
class CountryInformation : public Component {
 public:
  MyTravelsCountry data;
  void Awake() override;
  FIELDS(country)

 private:
  std::string country;  // the country's key; only set in layouts for a single country, such as Stamp_northPole.xml
};

struct SouvenirInformation {
  std::string key, displayName, countryKey;
  int price = 0;
  std::string season;     // if empty, all year
  std::string animation;  // such as "HarpSA"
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
  MyTravelsCountry Country(const std::string& key) const;  // for an unknown key, returns a country with an empty key
};

// Returns the price in stars for a distance on the map.
int FlightCost(float distance);

}  // namespace Travels
