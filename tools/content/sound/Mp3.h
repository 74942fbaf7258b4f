#pragma once

#include <filesystem>
#include <span>

struct Mp3Rate {
  int kilobits;                   // per second
  bool fewerWhereEnough = false;  // quiet moments take up less space
};

// Writes a mono MP3. The file only appears once it's complete.
void WriteMp3(const std::filesystem::path& file, std::span<const short> samples, int samplesPerSecond, Mp3Rate rate);
