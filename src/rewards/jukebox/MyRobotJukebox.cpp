#include "rewards/jukebox/MyRobotJukebox.h"

#include <algorithm>

#include "core/Util.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(MyRobotTrackSelectionRow)
COMPONENT(MyRobotJukebox)

static Json SongsOwned() { return CurrentStateManager::GetJsonPropertyAs(StateKeys::songsOwned, Json::Object()); }

void MyRobotTrackSelectionRow::InitialiseRow(const MusicTrack& track, Color iconColor) {
  ShowTrack(track, track.GetDisplayName(), SongsOwned().Has(track.key));
  iconBackground->SetColor(iconColor);
}

void MyRobotJukebox::Awake() {
  musicTracks = Util::LoadJson<std::vector<MusicTrack>>("PetSongs", 0);
  std::ranges::sort(musicTracks, [](const MusicTrack& a, const MusicTrack& b) {
    return ILocalizationManager::CurrentCulture().Compare(a.key, b.key) < 0;
  });
}

JukeboxStatus MyRobotJukebox::GetJukeboxStatus() {
  const Json purchased = CurrentStateManager::GetJsonPropertyAs(StateKeys::accessoriesPurchased, Json::Object());
  return UpdateStatus(purchased.Has("jukebox"));
}

void MyRobotJukebox::CreateTrackRows() {
  for (size_t i = 0; i < musicTracks.size(); ++i) {
    const MusicTrack& track = musicTracks[i];
    const bool isMissingGift = track.nonPurchasable && !SongsOwned().Get(track.key, false);
    if (isMissingGift) continue;

    const Ref<TrackSelectionRow> row = AddTrackRow(track.key);
    row->object->Get<MyRobotTrackSelectionRow>()->InitialiseRow(track, iconColors[i % iconColors.size()]);
  }
}

void MyRobotJukebox::BuySongClicked(Ref<TrackSelectionRow> trackToBuy) {
  const int balance = StarBalance();
  const int cost = trackToBuy->myTrack.price;
  if (balance < cost) ShowMessage(Format(Terms::messageStarsRequiredToBuySongRobot(), cost));
  else OfferSong(Format(Terms::messageOfferSongForPurchaseRobot(), balance, cost), trackToBuy);
}
