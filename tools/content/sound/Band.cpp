#include "Band.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

constexpr char soundFont[] = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
constexpr double maxPieceSeconds = 600;

float PeakOf(const std::vector<float>& samples) {
  float peak = 0;
  for (float sample : samples) peak = std::max(peak, std::abs(sample));
  return peak;
}

// Cuts off the end once nobody can hear it, because the app checks whether a sound is still playing.
void CutSilentEnd(std::vector<float>& samples) {
  const float faint = PeakOf(samples) / 50;
  while (std::abs(samples.back()) < faint) samples.pop_back();

  const size_t fadeLength = std::min<size_t>(samples.size(), Band::samplesPerSecond / 50);
  for (size_t i = 0; i < fadeLength; i++) samples[samples.size() - 1 - i] *= float(i) / float(fadeLength);
}

// Gives all pieces the same average loudness, unless their loudest moment would be too loud.
std::vector<short> AtStandardLoudness(const std::vector<float>& samples) {
  constexpr double standardLoudness = 0.09;
  constexpr double maxPeak = 0.9;
  double squares = 0;
  for (float sample : samples) squares += sample * sample;
  const double loudness = std::sqrt(squares / double(samples.size()));
  const double gain = std::min(standardLoudness / loudness, maxPeak / PeakOf(samples));

  std::vector<short> adjusted;
  adjusted.reserve(samples.size());
  for (float sample : samples) adjusted.push_back(short(sample * gain * 32767));
  return adjusted;
}

}  // namespace

Band::Band() {
  fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
  fluid_settings_setnum(settings.get(), "synth.sample-rate", samplesPerSecond);
  fluid_settings_setstr(settings.get(), "player.timing-source", "sample");
  fluid_settings_setint(settings.get(), "synth.lock-memory", 0);
  fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
  synth.reset(new_fluid_synth(settings.get()));
  if (!synth || fluid_synth_sfload(synth.get(), soundFont, 1) == FLUID_FAILED)
    throw std::runtime_error(std::string("cannot load ") + soundFont);
}

void Band::Record(std::vector<float>& samples, double seconds) {
  const int count = int(seconds * samplesPerSecond);
  std::vector<float> left(count);
  std::vector<float> right(count);
  fluid_synth_write_float(synth.get(), count, left.data(), 0, 1, right.data(), 0, 1);
  for (int i = 0; i < count; i++) samples.push_back(left[i] + right[i]);
}

std::vector<short> Band::Play(const std::string& midi) {
  fluid_synth_system_reset(synth.get());
  Owned<fluid_player_t> player(new_fluid_player(synth.get()), delete_fluid_player);
  fluid_player_add_mem(player.get(), midi.data(), midi.size());
  fluid_player_play(player.get());

  std::vector<float> samples;
  while (fluid_player_get_status(player.get()) == FLUID_PLAYER_PLAYING) {
    if (samples.size() > maxPieceSeconds * samplesPerSecond) throw std::runtime_error("the tune is too long");
    Record(samples, 0.1);
  }
  Record(samples, 2);  // let the last notes fade
  if (PeakOf(samples) < 1e-4f) throw std::runtime_error("the tune is silent");
  CutSilentEnd(samples);
  return AtStandardLoudness(samples);
}
