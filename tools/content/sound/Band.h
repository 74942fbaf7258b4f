// Plays MIDI files with the instruments of the sound font, which is only loaded once.
#pragma once

#include <fluidsynth.h>

#include <memory>
#include <string>
#include <vector>

class Band {
 public:
  static constexpr int samplesPerSecond = 44100;

  Band();
  // Returns the samples without the silence at the end, as loud as every other piece. Throws if all of it is silent.
  std::vector<short> Play(const std::string& midi);

 private:
  template <class T>
  using Owned = std::unique_ptr<T, void (*)(T*)>;
  Owned<fluid_settings_t> settings{new_fluid_settings(), delete_fluid_settings};
  Owned<fluid_synth_t> synth{nullptr, delete_fluid_synth};

  void Record(std::vector<float>& samples, double seconds);
};
