// The jukebox in the travels scene. A country's songs are only sold there, and winter songs are sold everywhere in
// winter.
#pragma once

#include <string>
#include <vector>

#include "rewards/jukebox/Jukebox.h"

class MyTravelsScene;

struct MyTravelsMusicTrack : MusicTrack {
  std::string countryKey;

  std::string CountryName() const;
  std::string GetDisplayName() const;  // includes the country's name
};

class MyTravelsTrackSelectionRow : public TrackSelectionRow {
 public:
  Ref<Image> flag;
  Ref<SceneObject> iconBackground;  // shown instead of the flag for winter songs
  MyTravelsMusicTrack song;         // with its country, which `myTrack` lacks

  void InitialiseRow(const MyTravelsMusicTrack& track);

  FIELDS(flag, iconBackground)
};

class MyTravelsJukebox : public Jukebox {
 public:
  Ref<MyTravelsScene> myTravelsScene;
  Ref<SceneObject> unpurchasedIcon, purchasedIcon;
  Ref<SceneObject> moon, musicalNote;  // on purchasedIcon, while the jukebox is off and on

  void BuySongClicked(Ref<TrackSelectionRow> trackToBuy) override;
  void CreateTrackRows() override;
  bool IsSongAvailableForPurchaseInCountry(const std::string& countryKey) const;

  void Awake() override;

  FIELDS(unpurchasedIcon, purchasedIcon, moon, musicalNote)

 private:
  std::vector<MyTravelsMusicTrack> songs;  // sorted by country

  void OfferWinterSong(Ref<TrackSelectionRow> row, int price);
};
