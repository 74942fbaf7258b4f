// The music player that a child buys with stars, switches on for a day, and fills with songs. The template holds the
// player and its icon, which hangs from the top edge. A world derives its own jukebox and row:
//
//   <use template="rewards/Jukebox" name="jukebox" component="MyRobotJukebox" starsHUD="starsHUD">
//     <part path="jukeboxIconTab" at="-300 -100"/>
//   </use>
//   jukebox->jukeboxIconTab->onPressed.Add(this, [this] { OfferJukebox(); });   // buying it is the world's part
//   jukebox->jukeboxIconTab->SetActiveStatus(jukebox->GetJukeboxStatus() == "Active");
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

// One song of the list: the template "rewards/TrackSelectionRow". A tap on the row plays it.
class TrackSelectionRow : public Component {
 public:
  Ref<Button> buySongButton;  // shown while the song is not owned
  Ref<Text> songTitleText, priceText;
  Optional<Jukebox> jukebox;
  MusicTrack myTrack;

  // Title, price and both buttons. `jukebox` is set before.
  void ShowTrack(const MusicTrack& track, bool owned);
  void SetOwned(bool owned);
  void Play();  // the highlight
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
  std::vector<MusicTrack> musicTracks;  // filled before Start
  Ref<SceneObject> flyingStar, songTrackContainer, trackSelectionModal;
  std::vector<Ref<SceneObject>> jukeboxStars;
  std::string audioDirectory;  // empty: the top folder of the sounds
  Optional<TargetGauge> starsHUD;
  Template songTrack, divider;
  Ref<SceneObject> songControlsContainer, playPauseButton, messageContainer;
  Ref<Graphic> loopButton;
  Ref<Text> messageText;
  Ref<CTAButton> messageActionButton, messageNoButton;
  int activationPrice = 5, price = 500;

  std::string Status = "Unpurchased";  // "Purchased": not switched on today; "Active"
  std::vector<Ref<TrackSelectionRow>> SongRows;
  Ref<TrackSelectionRow> CurrentSong;

  // Each world's own. They are not pure, since the template is also loaded by itself.
  virtual void BuySongClicked(Ref<TrackSelectionRow> trackToBuy) {}
  virtual void CreateTrackRows() {}
  virtual std::string GetJukeboxStatus();

  void Show(bool justActivated);
  void Hide();
  void CloseClicked() { Hide(); }  // in the layout, "Hide" is the panel's own

  void PlayTrack(Ref<TrackSelectionRow> song);
  void PlayNextSong();
  void PlayPauseClicked();
  void RewindClicked();
  void LoopClicked();
  void CloseMessage();
  void PurchaseSong(Ref<TrackSelectionRow> track);  // nothing when the stars are too few

  void Start() override;

  FIELDS(audioSource, panel, jukeboxImage, trackActiveBackgroundColor, jukeboxIconTab, nowPlayingText, flyingStar,
         songTrackContainer, trackSelectionModal, jukeboxStars, audioDirectory, starsHUD, songTrack, divider,
         songControlsContainer, playPauseButton, messageContainer, loopButton, messageText, messageActionButton,
         messageNoButton, activationPrice, price)
  ACTIONS(Show, CloseClicked, PlayPauseClicked, RewindClicked, LoopClicked, CloseMessage)

 protected:
  std::string StatusWhenOwned(bool owned);
  Ref<TrackSelectionRow> AddRow(const std::string& key);  // at the end of the list, below a divider
  void RebuildTrackRows();                                // the song that plays goes on
  // In place of the player's buttons. With a song it asks whether to buy it, without one it only says so.
  void ShowMessage(const std::string& text, Ref<TrackSelectionRow> songToBuy = {});

 private:
  Routine scheduling, fetching;
  Tween opening;

  Routine PlayWhenItIsHere();
  void PlayCurrentSong();
  Routine SongScheduling();
  void ScheduleNextSong();
  void FlyStarsIn();
  void EnlargeTrackSelectionModal(bool animate);
  void UpdatePlayPauseIcon();
  void UpdateNowPlayingText();
};
