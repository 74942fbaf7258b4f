// The machine's voices: they turn texts into MP3 files.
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
  std::string_view voice = englishVoice;  // or one of espeak-ng
};

class Speaker {
 public:
  // The voice's dictionary is American. Lines such as "tomato = t ax m aa1 t ow0" go before it.
  explicit Speaker(const SourceLines& pronunciations);

  // The same for as long as the text is spoken the same.
  uint64_t FingerprintOf(const std::string& text, std::string_view voice = englishVoice) const;
  std::string SoundsOf(const std::string& text) const;  // "pau z eh d pau"
  // Those whose file isn't there, in this order, as many at a time as there are cores, with a progress line. A file
  // stands there whole or not at all, and others may do the same at the same time.
  void SpeakMissing(std::vector<SpeechJob> jobs) const;

 private:
  std::map<std::string, std::string> sounds;  // by word
};
