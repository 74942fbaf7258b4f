// A music player that the child buys with stars, turns on for a day, and fills with songs. The template contains the
// player and its icon, which hangs from the top edge. Reward worlds derive their own jukebox and row from it:
//
//   <use template="rewards/Jukebox" name="jukebox" component="MyRobotJukebox" starsHUD="starsHUD">
//     <part path="jukeboxIconTab" at="-300 -100"/>
//   </use>
//   jukebox->jukeboxIconTab->onPressed.Add(this, [this] { OfferJukebox(); });   // the world sells the jukebox
//   jukebox->jukeboxIconTab->SetActiveStatus(jukebox->GetJukeboxStatus() == JukeboxStatus::Active);
#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/ui/View.h"
#include "engine/widgets/Button.h"
#include "rewards/TargetGauge.h"
#include "rewards/jukebox/JukeboxIconTab.h"
#include "rewards/jukebox/JukeboxNowPlayingText.h"
#include "rewards/jukebox/MusicTrack.h"
#include "ui/buttons/CTAButton.h"

class Jukebox;

enum class JukeboxStatus {
  Unpurchased,
  Purchased,  // but not turned on today
  Active
};

// A song in the list, from the template "rewards/TrackSelectionRow". Tapping the row plays the song.
class TrackSelectionRow : public Component {
 public:
  Ref<Button> buySongButton;  // shown until the song has been bought
  Ref<Text> songTitleText, priceText;
  OptionalRef<Jukebox> jukebox;
  MusicTrack myTrack;

  // Also sets the price and both buttons, which need `jukebox` when they're pressed.
  void ShowTrack(const MusicTrack& track, const std::string& title, bool owned);
  void SetOwned(bool owned);
  bool IsOwned() const { return !buySongButton->object->ActiveSelf(); }
  void Play();  // only highlights the row
  void Stop();

  FIELDS(buySongButton, songTitleText, priceText)
};

class Jukebox : public Component {
 public:
  static constexpr char iconAnimation[] = "JukeboxIconTween";

  Ref<AudioSource> audioSource;
  Ref<View> panel;
  Ref<Group> jukeboxImage;
  Color trackActiveBackgroundColor;
  Ref<JukeboxIconTab> jukeboxIconTab;
  Ref<JukeboxNowPlayingText> nowPlayingText;
  std::vector<MusicTrack> musicTracks;  // only in the pet's room; MyTravelsJukebox lists songs with countries
  Ref<SceneObject> flyingStar, songTrackContainer, trackSelectionModal;
  std::vector<Ref<SceneObject>> jukeboxStars;
  std::string audioDirectory;  // if empty, the top folder of the sounds
  OptionalRef<TargetGauge> starsHUD;
  Template songTrack, divider;
  Ref<SceneObject> songControlsContainer, playPauseButton, messageContainer;
  Ref<Graphic> loopButton;
  Ref<Text> messageText;
  Ref<CTAButton> messageActionButton, messageNoButton;
  int activationPrice = 5, price = 500;

  JukeboxStatus Status = JukeboxStatus::Unpurchased;
  std::vector<Ref<TrackSelectionRow>> SongRows;
  Ref<TrackSelectionRow> CurrentSong;

  // For the reward worlds to override. They aren't pure virtual, because the template is also loaded by itself.
  virtual void BuySongClicked(Ref<TrackSelectionRow> trackToBuy) {}
  virtual void CreateTrackRows() {}
  virtual JukeboxStatus GetJukeboxStatus();

  void Show(bool justActivated);
  void Hide();
  void CloseClicked() { Hide(); }  // for the close button, because "Hide" in its layout file calls the View's own Hide

  void PlayTrack(Ref<TrackSelectionRow> song);
  void PlayNextSong();
  void PlayPauseClicked();
  void RewindClicked();
  void LoopClicked();
  void CloseMessage();
  void PurchaseSong(Ref<TrackSelectionRow> track);  // does nothing if there aren't enough stars

  void Start() override;

  FIELDS(audioSource, panel, jukeboxImage, trackActiveBackgroundColor, jukeboxIconTab, nowPlayingText, flyingStar,
         songTrackContainer, trackSelectionModal, jukeboxStars, audioDirectory, starsHUD, songTrack, divider,
         songControlsContainer, playPauseButton, messageContainer, loopButton, messageText, messageActionButton,
         messageNoButton, activationPrice, price)
  ACTIONS(Show, CloseClicked, PlayPauseClicked, RewindClicked, LoopClicked, CloseMessage)

 protected:
  JukeboxStatus UpdateStatus(bool owned);
  Ref<TrackSelectionRow> AddTrackRow(const std::string& key);  // at the end of the list, with dividers between the rows
  void RebuildTrackRows();                                     // the current song keeps playing
  // These show a message instead of the player's buttons.
  void ShowMessage(const std::string& text);
  void OfferSong(const std::string& question, Ref<TrackSelectionRow> song);  // "Yes" buys the song

 private:
  Routine scheduling, fetching;
  Tween opening;

  void OpenMessage(const std::string& text, const std::string& actionLabel, bool canDecline);
  Routine PlayWhenLoaded();
  void PlayCurrentSong();
  Routine SongScheduling();  // waits until the song has ended, and plays the next one
  void ScheduleNextSong();
  void FlyStarsIn();
  void EnlargeTrackSelectionModal(bool animate);
  void UpdatePlayPauseIcon();
  void UpdateNowPlayingText();
};
