#include "rewards/jukebox/Jukebox.h"

#include <algorithm>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/scenes/DownloadState.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/progress/Days.h"

COMPONENT(TrackSelectionRow)
COMPONENT(Jukebox)

// --- A row

void TrackSelectionRow::ShowTrack(const MusicTrack& track, bool owned) {
  myTrack = track;
  songTitleText->SetText(track.GetDisplayName());
  priceText->SetText(std::to_string(track.price));
  SetOwned(owned);
  buySongButton->onClick.RemoveAllListeners();
  buySongButton->onClick.Add(this, [this] { jukebox->BuySongClicked(this); });
  object->Get<Button>()->onClick.RemoveAllListeners();
  object->Get<Button>()->onClick.Add(this, [this] { jukebox->PlayTrack(this); });
}

void TrackSelectionRow::SetOwned(bool owned) {
  object->Get<Button>()->SetPressable(owned);
  buySongButton->object->SetActive(!owned);
}

void TrackSelectionRow::Play() { object->Get<Graphic>()->SetColor(jukebox->trackActiveBackgroundColor); }
void TrackSelectionRow::Stop() { object->Get<Graphic>()->SetColor({1, 1, 1, 1}); }

// --- Status

std::string Jukebox::GetJukeboxStatus() {
  return UpdateStatus(CurrentStateManager::GetJsonProperty(StateKeys::jukeboxOwned));
}

std::string Jukebox::UpdateStatus(bool owned) {
  const bool isOn = CurrentStateManager::GetJsonProperty(StateKeys::dayJukeboxActivated) == Days::Today();
  return Status = !owned ? "Unpurchased" : isOn ? "Active" : "Purchased";
}

// --- The list

void Jukebox::Start() {
  std::ranges::sort(musicTracks, [](const MusicTrack& a, const MusicTrack& b) {
    return ILocalizationManager::CurrentCulture().Compare(a.key, b.key) < 0;
  });
  RebuildTrackRows();
  jukeboxIconTab->SetActiveStatus(GetJukeboxStatus() == "Active");
  UpdatePlayPauseIcon();
  UpdateNowPlayingText();
}

Ref<TrackSelectionRow> Jukebox::AddTrackRow(const std::string& key) {
  if (!SongRows.empty()) Instantiate(divider, songTrackContainer.Get())->name = "Divider";
  auto row = Instantiate<TrackSelectionRow>(songTrack, songTrackContainer.Get());
  row->object->name = key;
  row->jukebox = this;
  SongRows.push_back(row);
  return row;
}

void Jukebox::RebuildTrackRows() {
  const std::string current = CurrentSong ? CurrentSong->myTrack.key : "";
  for (const Ref<SceneObject>& child : songTrackContainer->Children()) Destroy(child);
  SongRows.clear();
  CreateTrackRows();
  for (const Ref<TrackSelectionRow>& row : SongRows)
    if (row->myTrack.key == current) CurrentSong = row;
  if (CurrentSong) CurrentSong->Play();
}

// --- Buying a song

void Jukebox::ShowMessage(const std::string& text, Ref<TrackSelectionRow> songToBuy) {
  messageText->SetText(text);
  messageActionButton->label->SetText(songToBuy ? Terms::buttonYes() : Terms::buttonOK());
  messageActionButton->button->onClick.RemoveAllListeners();
  if (songToBuy) messageActionButton->button->onClick.Add(songToBuy.Get(), [=, this] { PurchaseSong(songToBuy); });
  messageNoButton->object->SetActive(bool(songToBuy));
  songControlsContainer->SetActive(false);
  messageContainer->SetActive(true);
}

void Jukebox::CloseMessage() {
  messageContainer->SetActive(false);
  songControlsContainer->SetActive(true);
}

void Jukebox::PurchaseSong(Ref<TrackSelectionRow> track) {
  Json owned = CurrentStateManager::GetJsonPropertyAs(StateKeys::songsOwned, Json::Object()).Copy();
  if (owned.Get(track->myTrack.key, false) || !SpendStars("versioned", track->myTrack.price)) return;
  owned.Set(track->myTrack.key, true);
  CurrentStateManager::SetJsonProperty(StateKeys::songsOwned, owned);
  if (starsHUD) starsHUD->ShowHUDAndRemoveStars(track->myTrack.price, {}, true);
  track->SetOwned(true);
}

// --- Opening and closing

void Jukebox::Show(bool justActivated) {
  opening.Stop();
  for (const Ref<SceneObject>& star : flyingStar->Parent()->Children())
    if (star != flyingStar) Destroy(star);
  messageContainer->SetActive(false);
  songControlsContainer->SetActive(true);
  panel->Show();
  if (justActivated) FlyStarsIn();
  else EnlargeTrackSelectionModal(false);
  nowPlayingText->StartTextAnimation();
}

void Jukebox::FlyStarsIn() {
  constexpr float fade = 0.3f, flight = 0.8f;
  jukeboxImage->SetOpacity(1);
  trackSelectionModal->SetScale(0);
  const float allLanded = fade + float(jukeboxStars.size() - 1) * flight;
  TweenSequence stars(this);
  for (size_t i = 0; i < jukeboxStars.size(); ++i) {
    const SceneObject& place = *jukeboxStars[i];
    SceneObject& star = *Duplicate(*flyingStar);
    const float at = fade + float(i) * 0.5f;
    stars.Insert(at, Tweens::MoveLocalYTo(star, place.LocalPosition().y, flight).With(Ease::OutBack))
        .Insert(at, Tweens::MoveLocalXTo(star, place.LocalPosition().x, flight))
        .Insert(at, Tweens::ScaleTo(star, place.Scale(), flight))
        .Insert(at, Tweens::RotateTo(star, place.Rotation(), flight))
        .Insert(allLanded, Tweens::ScaleTo(star, place.Scale() * 1.2f, 0.3f).Loop(2, true));
  }
  opening = stars.Wait(0.3f).Then(this, [this] { EnlargeTrackSelectionModal(true); });
}

void Jukebox::EnlargeTrackSelectionModal(bool animate) {
  if (!animate) {
    trackSelectionModal->SetScale(1);
    return jukeboxImage->SetOpacity(0);
  }
  opening = TweenSequence(this)
                .Append(Tweens::ScaleTo(*trackSelectionModal, 1, 1))
                .Insert(0.3f, Tweens::FadeTo(*jukeboxImage, 0, 0.7f));
}

void Jukebox::Hide() {
  jukeboxIconTab->ExpandOrReset("reset");
  panel->Hide();
}

// --- Playing

void Jukebox::PlayTrack(Ref<TrackSelectionRow> song) {
  if (song != CurrentSong) {
    audioSource->Stop();
    scheduling.Stop();
    if (CurrentSong) CurrentSong->Stop();
    CurrentSong = song;
    audioSource->clip = {};
  }
  fetching.Stop();
  fetching = PlayWhenLoaded();
}

// A browser only downloads a song when it's first played.
Routine Jukebox::PlayWhenLoaded() {
  const std::string key = (audioDirectory.empty() ? "" : audioDirectory + "/") + "Music/" + CurrentSong->myTrack.key;
  CurrentSong->Play();
  DownloadState arrival = RequestSoundDownload(key);
  for (; arrival == DownloadState::Downloading; arrival = RequestSoundDownload(key)) co_await NextFrame();
  if (arrival == DownloadState::Failed) {
    CurrentSong->Stop();
    CurrentSong = {};
    co_return ShowMessage(Terms::messageDownloadOffline());
  }
  if (!audioSource->clip) audioSource->clip = Util::LoadAudioClip(key);
  PlayCurrentSong();
}

void Jukebox::PlayCurrentSong() {
  if (audioSource->clip && object->IsActive()) {
    audioSource->Play();
    ScheduleNextSong();
  }
  UpdatePlayPauseIcon();
  UpdateNowPlayingText();
}

void Jukebox::PlayNextSong() {
  const auto from = CurrentSong ? std::ranges::find(SongRows, CurrentSong) + 1 : SongRows.begin();
  const auto next =
      std::find_if(from, SongRows.end(), [](auto& row) { return !row->buySongButton->object->ActiveSelf(); });
  if (next != SongRows.end()) PlayTrack(*next);
}

void Jukebox::ScheduleNextSong() {
  scheduling.Stop();
  scheduling = SongScheduling();
}

Routine Jukebox::SongScheduling() {
  do co_await Seconds(1);
  while (audioSource->IsPlaying());
  UpdatePlayPauseIcon();
  UpdateNowPlayingText();
  scheduling = {};  // otherwise, playing the next song would stop this coroutine
  PlayNextSong();
}

void Jukebox::PlayPauseClicked() {
  Input::IgnoreSecondTap();  // it would pause the music again
  scheduling.Stop();
  if (audioSource->IsPlaying()) audioSource->Pause();
  else if (!CurrentSong) PlayNextSong();
  else if (!audioSource->IsPaused()) PlayTrack(CurrentSong);
  else {
    audioSource->Resume();
    ScheduleNextSong();
  }
  UpdatePlayPauseIcon();
  UpdateNowPlayingText();
}

void Jukebox::RewindClicked() {
  if (CurrentSong) PlayTrack(CurrentSong);
}

void Jukebox::LoopClicked() {
  const bool loops = !audioSource->IsLooping();
  audioSource->SetLoop(loops);
  loopButton->SetColor(loops ? BrandColor::SetSaturation(BrandColor::Grey, 0.2f) : Color(1, 1, 1, 1));
  loopButton->object->GetInDirectChild<Graphic>()->SetColor(loops ? BrandColor::Grey : Color(0, 0, 0, 1));
}

void Jukebox::UpdatePlayPauseIcon() {
  const bool isPlaying = audioSource->IsPlaying();
  playPauseButton->Find("PlayIcon")->SetActive(!isPlaying);
  playPauseButton->Find("PauseIcon")->SetActive(isPlaying);
  jukeboxIconTab->UpdatePlayPauseIcon(isPlaying);
}

void Jukebox::UpdateNowPlayingText() {
  if (!audioSource->IsPlaying() || !CurrentSong) return nowPlayingText->ResetText();
  nowPlayingText->SetText(Format(Terms::messageNowPlaying(), CurrentSong->myTrack.GetDisplayName()));
}
