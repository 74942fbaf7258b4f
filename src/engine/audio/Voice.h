// One sound on its way: heard through the device when there is one, and over by game time.
#pragma once

#include <memory>
#include <optional>

#include "engine/audio/Clip.h"
#include "engine/audio/Playback.h"

class Voice {
 public:
  Voice(const Clip& clip, float volume, bool loop);
  Voice(const Voice&) = delete;

  bool IsPlaying() const { return !IsPaused() && !IsOver(); }
  bool IsPaused() const { return pausedAt.has_value(); }
  // Over for the device too, whose end comes a moment after that of game time.
  bool HasFadedAway() const;

  void Pause();
  void Resume();
  void HoldDevice(bool on);  // while game time stands still
  void SetVolume(float value);
  void SetLoop(bool on);
  void Update();  // every frame

 private:
  Clip clip;
  float volume;
  bool loop;
  double roundEnds;  // game time
  std::optional<double> pausedAt;
  std::unique_ptr<Playback> playback;  // none: it is not heard
  bool playbackLoops = false;

  double Now() const;
  bool IsOver() const;
  void StartPlayback();
};
