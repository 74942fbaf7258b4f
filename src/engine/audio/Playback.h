// A sound as the device plays it. Destroying it silences it.
#pragma once

#include <memory>

class SoundData;

class Playback {
 public:
  // None when the device is closed or full, or the sound is damaged. A long sound is decoded while it plays.
  static std::unique_ptr<Playback> Start(const std::shared_ptr<SoundData>& data, float volume, bool loop);

  virtual ~Playback() = default;
  virtual void SetVolume(float volume) = 0;
  virtual void SetPaused(bool paused) = 0;
};
