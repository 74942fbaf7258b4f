// The jukebox of the travels: a country's songs are sold only there, winter songs everywhere in winter.
#pragma once

#include <string>
#include <vector>

#include "rewards/jukebox/Jukebox.h"

class MyTravelsScene;

struct MyTravelsMusicTrack : MusicTrack {
  std::string countryKey;

  std::string CountryName() const;
  std::string GetDisplayName() const;  // with its country
};

class MyTravelsTrackSelectionRow : public TrackSelectionRow {
 public:
  Ref<Image> flag;
  Ref<SceneObject> iconBackground;  // in the flag's place, for a winter song
  MyTravelsMusicTrack song;

  void InitialiseRow(const MyTravelsMusicTrack& track);

  FIELDS(flag, iconBackground)
};

class MyTravelsJukebox : public Jukebox {
 public:
  Ref<MyTravelsScene> myTravelsScene;

  void BuySongClicked(Ref<TrackSelectionRow> trackToBuy) override;
  void CreateTrackRows() override;
  bool IsSongAvailableForPurchaseInCountry(const std::string& countryKey) const;

  void Awake() override;

 private:
  std::vector<MyTravelsMusicTrack> songs;  // by country
};
