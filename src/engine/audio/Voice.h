// A sound that is being played. It can only be heard if there is a device, but its length is always measured in game
// time.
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
  // Returns true half a second after the end in game time, because the device finishes a little later.
  bool HasDeviceFinished() const;

  void Pause();
  void Resume();
  void SetDevicePaused(bool on);  // pauses only the device, while game time stands still
  void SetVolume(float value);
  void SetLoop(bool on);
  void Update();  // call this every frame

 private:
  Clip clip;
  float volume;
  bool loop;           // as last set by the caller
  double loopEndTime;  // game time
  std::optional<double> pausedAt;
  std::unique_ptr<Playback> playback;  // null if it can't be heard
  bool playbackLoops = false;          // as the device was told when the playback started

  double Now() const;
  bool IsOver() const;
  void StartPlayback();
  void StartNextRound();
};
