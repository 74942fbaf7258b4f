// A sound that the device is playing. Destroying this object stops it.
#pragma once

#include <memory>

class SoundData;

class Playback {
 public:
  // Starts playing a sound. Long sounds are decoded while they play. Returns null if the device is closed or has no
  // free channel, or if the sound is damaged.
  static std::unique_ptr<Playback> Start(const std::shared_ptr<SoundData>& data, float volume, bool loop);

  virtual ~Playback() = default;
  virtual void SetVolume(float volume) = 0;
  virtual void SetPaused(bool paused) = 0;
};
