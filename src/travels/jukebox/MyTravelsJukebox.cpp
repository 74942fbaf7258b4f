#include "travels/jukebox/MyTravelsJukebox.h"

#include <algorithm>

#include "engine/assets/Catalogue.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "rewards/calendar/Winter.h"
#include "state/FeatureFlags.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "travels/MyTravelsScene.h"
#include "travels/World.h"

COMPONENT(MyTravelsTrackSelectionRow)
COMPONENT(MyTravelsJukebox)

static bool IsSongOwned(const std::string& key) {
  return CurrentStateManager::GetJsonProperty(StateKeys::songsOwned).Has(key);
}

// Returns true from 1 December to 30 March, unless Christmas is turned off.
static bool AreWinterSongsListed() {
  const DateTime today = Util::TodayForSeasons();
  const bool isWinter = Winter::IsDecember() || today < Winter::EndIn(YearOf(today));
  const bool isChristmasHidden = CurrentStateManager::GetJsonProperty(StateKeys::christmasHidden);
  return isWinter && !isChristmasHidden && FeatureFlags::ChristmasFeaturesEnabled();
}

std::string MyTravelsMusicTrack::CountryName() const {
  return ILocalizationManager::GetTranslation("labelCountry" + FirstToUpper(countryKey));
}

std::string MyTravelsMusicTrack::GetDisplayName() const {
  return "<b>" + CountryName() + "</b> — " + MusicTrack::GetDisplayName();
}

void MyTravelsTrackSelectionRow::InitialiseRow(const MyTravelsMusicTrack& track) {
  song = track;
  ShowTrack(track, track.GetDisplayName(), IsSongOwned(track.key));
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
    const bool isListed = !song.winterSong || AreWinterSongsListed();
    if (!isListed) continue;
    const Ref<TrackSelectionRow> row = AddTrackRow(song.key);
    row->object->Get<MyTravelsTrackSelectionRow>()->InitialiseRow(song);
  }
}

// Winter songs are sold everywhere, so these messages don't name a country.
void MyTravelsJukebox::OfferWinterSong(Ref<TrackSelectionRow> row, int price) {
  const int stars = StarBalance();
  if (stars < price) return ShowMessage(Format(Terms::messageStarsRequiredToBuySongRobot(), price));
  OfferSong(Format(Terms::messageOfferSongForPurchaseRobot(), stars, price), row);
}

void MyTravelsJukebox::BuySongClicked(Ref<TrackSelectionRow> trackToBuy) {
  const MyTravelsMusicTrack& song = trackToBuy->object->Get<MyTravelsTrackSelectionRow>()->song;
  if (song.winterSong) return OfferWinterSong(trackToBuy, song.price);

  const std::string countryName = song.CountryName();
  const bool isInItsCountry = myTravelsScene->GetCurrentCountry()->data.key == song.countryKey;
  if (!isInItsCountry) return ShowMessage(Format(Terms::messageTravelToBuySong(), countryName));
  const bool isTooDear = StarBalance() < song.price;
  if (isTooDear) return ShowMessage(Format(Terms::messageStarsRequiredToBuySong(), song.price));

  const std::string title = song.MusicTrack::GetDisplayName();
  OfferSong(Format(Terms::messageOfferSongForPurchase(), song.price, title, countryName), trackToBuy);
}

bool MyTravelsJukebox::IsSongAvailableForPurchaseInCountry(const std::string& countryKey) const {
  return std::ranges::any_of(
      songs, [&](const MyTravelsMusicTrack& song) { return song.countryKey == countryKey && !IsSongOwned(song.key); });
}
