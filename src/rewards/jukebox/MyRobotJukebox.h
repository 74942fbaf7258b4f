// The jukebox in the pet's room, from the template "rewards/MyRobotJukebox". See Jukebox.h for its icon.
#pragma once

#include "rewards/jukebox/Jukebox.h"

class MyRobotTrackSelectionRow : public TrackSelectionRow {
 public:
  Ref<Graphic> iconBackground;

  void InitialiseRow(const MusicTrack& track, Color iconColor);

  FIELDS(iconBackground)
};

class MyRobotJukebox : public Jukebox {
 public:
  std::array<Color, 7> iconColors = {Color(0, 0.8f, 1, 1),           Color(0.58f, 0.388f, 0.796f, 1),
                                     Color(0.992f, 0.4f, 0.506f, 1), Color(0.949f, 0.749f, 0.239f, 1),
                                     Color(1, 0.478f, 0, 1),         Color(0.02f, 0.827f, 0.349f, 1),
                                     Color(0, 0.522f, 0.992f, 1)};

  void BuySongClicked(Ref<TrackSelectionRow> trackToBuy) override;
  void CreateTrackRows() override;
  JukeboxStatus GetJukeboxStatus() override;
  void RefreshChristmasTracksToDisplay() { RebuildTrackRows(); }

  void Awake() override;
};
