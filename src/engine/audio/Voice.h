// One sound on its way: heard through a channel of the device when there is one, and over by game time.
#pragma once

#include <memory>

#include "engine/audio/Clip.h"

class Voice {
 public:
  Voice(const Clip& clip, float volume, bool loop);
  Voice(const Voice&) = delete;
  ~Voice();  // silences it

  bool IsOver() const;
  // Also for the device, whose end comes a moment after that of game time.
  bool HasFadedAway() const;
  void SetVolume(float volume);

 private:
  bool OwnsChannel() const;
  std::shared_ptr<SoundData> data;
  double end;
  int channel = -1;
  uint64_t number = 0;
};
