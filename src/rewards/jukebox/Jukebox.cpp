#include "rewards/jukebox/Jukebox.h"

#include <algorithm>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/scenes/DownloadState.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(TrackSelectionRow)
COMPONENT(Jukebox)

// --- A row

void TrackSelectionRow::ShowTrack(const MusicTrack& track, const std::string& title, bool owned) {
  myTrack = track;
  songTitleText->SetText(title);
  priceText->SetText(std::to_string(track.price));
  SetOwned(owned);

  buySongButton->onClick.RemoveAllListeners();
  buySongButton->onClick.Add(this, [this] { jukebox->BuySongClicked(this); });
  const Ref<Button> rowButton = object->Get<Button>();
  rowButton->onClick.RemoveAllListeners();
  rowButton->onClick.Add(this, [this] { jukebox->PlayTrack(this); });
}

void TrackSelectionRow::SetOwned(bool owned) {
  object->Get<Button>()->SetPressable(owned);
  buySongButton->object->SetActive(!owned);
}

void TrackSelectionRow::Play() { object->Get<Graphic>()->SetColor(jukebox->trackActiveBackgroundColor); }
void TrackSelectionRow::Stop() { object->Get<Graphic>()->SetColor({1, 1, 1, 1}); }

// --- Status

JukeboxStatus Jukebox::GetJukeboxStatus() {
  return UpdateStatus(CurrentStateManager::GetJsonProperty(StateKeys::jukeboxOwned));
}

JukeboxStatus Jukebox::UpdateStatus(bool owned) {
  const bool isOnToday = CurrentStateManager::GetJsonProperty(StateKeys::dayJukeboxActivated) == Days::Today();
  if (!owned) Status = JukeboxStatus::Unpurchased;
  else Status = isOnToday ? JukeboxStatus::Active : JukeboxStatus::Purchased;
  return Status;
}

// --- The list

void Jukebox::Start() {
  RebuildTrackRows();

  const bool isActive = GetJukeboxStatus() == JukeboxStatus::Active;
  jukeboxIconTab->SetActiveStatus(isActive);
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
  const std::string currentKey = CurrentSong ? CurrentSong->myTrack.key : "";
  for (const Ref<SceneObject>& child : songTrackContainer->Children()) Destroy(child);
  SongRows.clear();
  CreateTrackRows();

  for (const Ref<TrackSelectionRow>& row : SongRows)
    if (row->myTrack.key == currentKey) CurrentSong = row;
  if (CurrentSong) CurrentSong->Play();  // highlights the new row; the sound has never stopped
}

// --- Buying a song

void Jukebox::ShowMessage(const std::string& text) { OpenMessage(text, Terms::buttonOK(), /*canDecline=*/false); }

void Jukebox::OfferSong(const std::string& question, Ref<TrackSelectionRow> song) {
  OpenMessage(question, Terms::buttonYes(), /*canDecline=*/true);
  messageActionButton->button->onClick.Add(song.Get(), [=, this] { PurchaseSong(song); });
}

void Jukebox::OpenMessage(const std::string& text, const std::string& actionLabel, bool canDecline) {
  messageText->SetText(text);
  messageActionButton->label->SetText(actionLabel);
  messageActionButton->button->onClick.RemoveAllListeners();  // in the layout, both buttons also close the message
  messageNoButton->object->SetActive(canDecline);

  songControlsContainer->SetActive(false);
  messageContainer->SetActive(true);
}

void Jukebox::CloseMessage() {
  messageContainer->SetActive(false);
  songControlsContainer->SetActive(true);
}

void Jukebox::PurchaseSong(Ref<TrackSelectionRow> track) {
  const std::string& key = track->myTrack.key;
  const int songPrice = track->myTrack.price;
  Json owned = CurrentStateManager::GetJsonPropertyAs(StateKeys::songsOwned, Json::Object()).Copy();
  if (owned.Get(key, false)) return;
  const bool isPaid = SpendStars(songPrice);
  if (!isPaid) return;

  owned.Set(key, true);
  CurrentStateManager::SetJsonProperty(StateKeys::songsOwned, owned);
  if (starsHUD) starsHUD->ShowHUDAndRemoveStars(songPrice, {}, /*keep=*/true);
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
  else EnlargeTrackSelectionModal(/*animate=*/false);
  nowPlayingText->StartTextAnimation();
}

// Stars land on the jukebox's picture one after another. Then the list of songs opens.
void Jukebox::FlyStarsIn() {
  constexpr float fade = 0.3f;
  constexpr float flight = 0.8f;
  constexpr float interval = 0.5f;  // between two stars
  jukeboxImage->SetOpacity(1);
  trackSelectionModal->SetScale(0);

  // All stars pulse together, beginning just before the last of the three has landed.
  const float startOfPulse = fade + float(jukeboxStars.size() - 1) * flight;

  TweenSequence stars(this);
  for (size_t i = 0; i < jukeboxStars.size(); ++i) {
    const SceneObject& target = *jukeboxStars[i];
    SceneObject& star = *Duplicate(*flyingStar);
    const float start = fade + float(i) * interval;
    stars.Insert(start, Tweens::MoveLocalYTo(star, target.LocalPosition().y, flight).With(Ease::OutBack));
    stars.Insert(start, Tweens::MoveLocalXTo(star, target.LocalPosition().x, flight));
    stars.Insert(start, Tweens::ScaleTo(star, target.Scale(), flight));
    stars.Insert(start, Tweens::RotateTo(star, target.Rotation(), flight));
    stars.Insert(startOfPulse, Tweens::ScaleTo(star, target.Scale() * 1.2f, 0.3f).Loop(2, /*pingPong=*/true));
  }
  opening = stars.Wait(0.3f).Then(this, [this] { EnlargeTrackSelectionModal(/*animate=*/true); });
}

// Replaces the jukebox's picture with the list of songs.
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
  jukeboxIconTab->Reset();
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
    // Nothing plays while the new song is downloaded, or if that fails.
    UpdatePlayPauseIcon();
    UpdateNowPlayingText();
  }

  fetching.Stop();
  fetching = PlayWhenLoaded();
}

// A browser only downloads a song when it's first played.
Routine Jukebox::PlayWhenLoaded() {
  const std::string directory = audioDirectory.empty() ? "" : audioDirectory + "/";
  const std::string key = directory + "Music/" + CurrentSong->myTrack.key;
  CurrentSong->Play();  // only highlights the row

  DownloadState download = RequestSoundDownload(key);
  while (download == DownloadState::Downloading) {
    co_await NextFrame();
    download = RequestSoundDownload(key);
  }
  if (download == DownloadState::Failed) {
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
  const auto isOwned = [](const Ref<TrackSelectionRow>& row) { return row->IsOwned(); };
  // CurrentSong is always in the list, because it becomes null if its row is removed.
  const auto first = CurrentSong ? std::ranges::find(SongRows, CurrentSong) + 1 : SongRows.begin();
  const auto next = std::find_if(first, SongRows.end(), isOwned);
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

  if (audioSource->IsPlaying()) {
    audioSource->Pause();
  } else if (!CurrentSong) {
    PlayNextSong();
  } else if (audioSource->IsPaused()) {
    audioSource->Resume();
    ScheduleNextSong();
  } else {
    PlayTrack(CurrentSong);
  }
  UpdatePlayPauseIcon();
  UpdateNowPlayingText();
}

void Jukebox::RewindClicked() {
  if (CurrentSong) PlayTrack(CurrentSong);
}

void Jukebox::LoopClicked() {
  const bool isLooping = !audioSource->IsLooping();
  const Color background = isLooping ? BrandColor::SetSaturation(BrandColor::Grey, 0.2f) : Color(1, 1, 1, 1);
  const Color icon = isLooping ? BrandColor::Grey : Color(0, 0, 0, 1);
  audioSource->SetLoop(isLooping);
  loopButton->SetColor(background);
  loopButton->object->GetInDirectChild<Graphic>()->SetColor(icon);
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
