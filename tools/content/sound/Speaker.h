// Turns text into MP3 files, with the synthetic voices installed on this machine.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/content/LineReader.h"

inline constexpr std::string_view englishVoice = "awb";

struct SpeechJob {
  std::string text;
  std::filesystem::path file;
  std::string_view voice = englishVoice;  // or an espeak-ng voice
};

class Speaker {
 public:
  // The English voice has an American dictionary. Lines such as "tomato = t ax m aa1 t ow0" take precedence over it.
  explicit Speaker(const SourceLines& pronunciations);

  // Returns a number that only changes if the text would sound different.
  uint64_t FingerprintOf(const std::string& text, std::string_view voice = englishVoice) const;
  std::string SoundsOf(const std::string& text) const;  // "pau z eh d pau"
  // Speaks each text whose file doesn't exist yet, in this order, on all CPU cores, and shows the progress. A file only
  // appears once it's complete, so other processes can do the same at the same time.
  void SpeakMissing(std::vector<SpeechJob> jobs) const;

 private:
  std::map<std::string, std::string> sounds;  // by word
};
