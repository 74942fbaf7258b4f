#include "travels/jukebox/MyTravelsJukebox.h"

#include <algorithm>

#include "engine/assets/Catalogue.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "state/FeatureFlags.h"
#include "state/document/CurrentStateManager.h"
#include "travels/MyTravelsScene.h"
#include "travels/TravelRecord.h"

COMPONENT(MyTravelsTrackSelectionRow)
COMPONENT(MyTravelsJukebox)

static bool IsSongOwned(const std::string& key) {
  return CurrentStateManager::GetJsonProperty(StateKeys::songsOwned.In(Travels::section)).Has(key);
}

// Returns true from 1 December to 30 March.
static bool AreWinterSongsListed() {
  const auto [month, day] = Travels::Today();
  const bool isWinter = month == 12 || month <= 2 || (month == 3 && day != 31);
  return isWinter && FeatureFlags::ChristmasFeaturesEnabled() &&
         !CurrentStateManager::GetJsonProperty(StateKeys::christmasHidden);
}

std::string MyTravelsMusicTrack::CountryName() const {
  return ILocalizationManager::GetTranslation("labelCountry" + FirstToUpper(countryKey));
}

std::string MyTravelsMusicTrack::GetDisplayName() const {
  return "<b>" + CountryName() + "</b> — " + MusicTrack::GetDisplayName();
}

void MyTravelsTrackSelectionRow::InitialiseRow(const MyTravelsMusicTrack& track) {
  song = track;
  ShowTrack(track, IsSongOwned(track.key));
  songTitleText->SetText(track.GetDisplayName());
  iconBackground->SetActive(track.winterSong);
  flag->object->SetActive(!track.winterSong);
  if (!track.winterSong) flag->SetPicture(Assets::LoadPicture("travels/flag_" + track.countryKey));
}

void MyTravelsJukebox::Awake() {
  songs.clear();
  for (const Travels::Song& song : Travels::World::Load().songs)
    songs.push_back({{.key = song.key, .price = song.price, .winterSong = song.winterSong}, song.countryKey});
  std::ranges::sort(songs, [](const MyTravelsMusicTrack& a, const MyTravelsMusicTrack& b) {
    const int order = ILocalizationManager::CurrentCulture().Compare(a.countryKey, b.countryKey);
    return order != 0 ? order < 0 : a.key < b.key;
  });
}

void MyTravelsJukebox::CreateTrackRows() {
  for (const MyTravelsMusicTrack& song : songs) {
    if (song.winterSong && !AreWinterSongsListed()) continue;
    AddTrackRow(song.key)->object->Get<MyTravelsTrackSelectionRow>()->InitialiseRow(song);
  }
}

void MyTravelsJukebox::BuySongClicked(Ref<TrackSelectionRow> trackToBuy) {
  const MyTravelsMusicTrack& song = trackToBuy->object->Get<MyTravelsTrackSelectionRow>()->song;
  const int stars = Travels::Stars();
  if (song.winterSong) {
    if (stars < song.price) return ShowMessage(Format(Terms::messageStarsRequiredToBuySongRobot(), song.price));
    return ShowMessage(Format(Terms::messageOfferSongForPurchaseRobot(), stars, song.price), trackToBuy);
  }
  if (myTravelsScene->GetCurrentCountry()->data.key != song.countryKey)
    return ShowMessage(Format(Terms::messageTravelToBuySong(), song.CountryName()));
  if (stars < song.price) return ShowMessage(Format(Terms::messageStarsRequiredToBuySong(), song.price));
  const std::string title = song.MusicTrack::GetDisplayName();
  ShowMessage(Format(Terms::messageOfferSongForPurchase(), song.price, title, song.CountryName()), trackToBuy);
}

bool MyTravelsJukebox::IsSongAvailableForPurchaseInCountry(const std::string& countryKey) const {
  return std::ranges::any_of(
      songs, [&](const MyTravelsMusicTrack& song) { return song.countryKey == countryKey && !IsSongOwned(song.key); });
}
