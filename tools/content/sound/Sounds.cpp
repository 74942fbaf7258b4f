#include "Sounds.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr int samplesPerSecond = 44100;

// Sounds like a wooden bar that is struck softly. The two overtones fade away sooner than the tone itself.
struct EffectNote {
  int halfTones;  // from middle C
  double start, length, volume = 1;

  double Pitch() const { return 261.63 * std::pow(2, halfTones / 12.0); }
  double At(double effectTime) const {
    const double time = effectTime - start;
    if (time < 0) return 0;
    const double phase = 2 * std::numbers::pi * Pitch() * time;
    const double tone = std::sin(phase) * std::exp(-5 * time / length) +
                        0.22 * std::sin(4 * phase) * std::exp(-18 * time / length) +
                        0.1 * std::sin(2 * phase) * std::exp(-9 * time / length);
    const double attack = std::min(time / 0.004, 1.0);
    return tone * attack * volume;
  }
};

// Sounds like the air that a panel moves: a hum that glides from one pitch to another.
struct EffectGlide {
  double from, to, length;

  double At(double time) const {
    const double fraction = time / length;
    if (fraction >= 1) return 0;
    const double phase = 2 * std::numbers::pi * (from * time + (to - from) * time * fraction / 2);
    const double swell = std::pow(std::sin(std::numbers::pi * fraction), 2);
    return (std::sin(phase) + 0.3 * std::sin(2 * phase)) * swell;
  }
};

std::string LittleEndianBytes(uint32_t value, int bytes) {
  std::string text;
  for (int i = 0; i < bytes; i++) text += char(value >> 8 * i);
  return text;
}

// Returns the file's header, for mono sound with two bytes per sample.
std::string WavHeader(size_t dataBytes) {
  constexpr int uncompressed = 1;
  constexpr int channels = 1;
  constexpr int bytesPerSample = 2;
  std::string header = "RIFF" + LittleEndianBytes(uint32_t(36 + dataBytes), 4) + "WAVE";
  header += "fmt " + LittleEndianBytes(16, 4);  // the length of this part
  header += LittleEndianBytes(uncompressed, 2) + LittleEndianBytes(channels, 2);
  header += LittleEndianBytes(samplesPerSecond, 4) + LittleEndianBytes(samplesPerSecond * bytesPerSample, 4);
  header += LittleEndianBytes(bytesPerSample, 2) + LittleEndianBytes(8 * bytesPerSample, 2);
  return header + "data" + LittleEndianBytes(uint32_t(dataBytes), 4);
}

std::string WavFile(const std::vector<double>& samples, double loudness) {
  double peak = 1e-9;
  for (double sample : samples) peak = std::max(peak, std::abs(sample));

  constexpr double fadeLength = 0.02 * samplesPerSecond;  // or there would be a click at the end
  std::string data;
  for (size_t i = 0; i < samples.size(); i++) {
    const double fadeOut = std::min(1.0, double(samples.size() - 1 - i) / fadeLength);
    const long value = std::lround(samples[i] / peak * loudness * fadeOut * 32767);
    data += LittleEndianBytes(uint32_t(value), 2);
  }
  return WavHeader(data.size()) + data;
}

template <class Tone>
std::string Effect(const std::vector<Tone>& tones, double seconds, double loudness) {
  std::vector<double> samples(size_t(seconds * samplesPerSecond));
  for (size_t i = 0; i < samples.size(); i++)
    for (const Tone& tone : tones) samples[i] += tone.At(double(i) / samplesPerSecond);
  return WavFile(samples, loudness);
}

using Notes = std::vector<EffectNote>;
using Glide = std::vector<EffectGlide>;

}  // namespace

// Notes are {half tones above middle C, start, length, volume}, and a glide is {first pitch, last pitch, length}. Then
// come the length and the loudness of the whole sound. Times are in seconds, and pitches in hertz.
std::vector<std::pair<std::string, std::string>> MakeEffects() {
  return {
      {"press", Effect(Notes{{12, 0, 0.12}}, 0.14, 0.25)},
      {"right", Effect(Notes{{16, 0, 0.5}, {19, 0.09, 0.5}, {24, 0.18, 0.8}}, 0.9, 0.45)},
      {"wrong", Effect(Notes{{4, 0, 0.35}, {0, 0.14, 0.5}}, 0.6, 0.35)},
      {"star", Effect(Notes{{24, 0, 0.4, 0.7}, {28, 0.06, 0.4, 0.8}, {31, 0.12, 0.5, 0.9}, {36, 0.18, 0.8}}, 0.9, 0.3)},
      {"fanfare", Effect(Notes{{12, 0, 0.5},
                               {12, 0.15, 0.4},
                               {16, 0.3, 0.5},
                               {19, 0.45, 0.6},
                               {12, 0.7, 1.6, 0.7},
                               {16, 0.7, 1.6, 0.7},
                               {19, 0.7, 1.6, 0.7},
                               {24, 0.7, 1.8}},
                         2.2, 0.5)},
      {"drawerIn", Effect(Glide{{220, 420, 0.28}}, 0.28, 0.16)},
      {"drawerOut", Effect(Glide{{420, 220, 0.28}}, 0.28, 0.16)},
      {"placementAnswer", Effect(Notes{{9, 0, 0.4}, {16, 0.08, 0.6}}, 0.6, 0.35)},
  };
}

void PackSounds(PackagePart& part) {
  for (auto& [name, wav] : MakeEffects()) part.Add("sound", name, ".wav", wav);
  const std::filesystem::path folder = "content/sounds";
  for (const char* ending : {".wav", ".mp3"})
    for (auto& file : FilesBelow(folder, ending))
      part.Add("sound", file.lexically_relative(folder).replace_extension(), ending, ReadSource(file));
}
