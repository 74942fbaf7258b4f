// The machine's voice: turns texts into MP3 files.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct SpeechJob {
  std::string text;
  std::filesystem::path file;
};

// As many at a time as the machine has cores. A file stands there whole or not at all.
void SpeakAll(const std::vector<SpeechJob>& jobs);
