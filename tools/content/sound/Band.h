// Plays MIDI files on the instruments of the sound font, which is loaded once.
#pragma once

#include <fluidsynth.h>

#include <memory>
#include <string>
#include <vector>

class Band {
 public:
  static constexpr int samplesPerSecond = 44100;

  Band();
  // Without its silent end, and as loud as every other piece. Throws when nothing is heard.
  std::vector<short> Play(const std::string& midi);

 private:
  template <class T>
  using Owned = std::unique_ptr<T, void (*)(T*)>;
  Owned<fluid_settings_t> settings{new_fluid_settings(), delete_fluid_settings};
  Owned<fluid_synth_t> synth{nullptr, delete_fluid_synth};

  void Record(std::vector<float>& samples, double seconds);
};
