#pragma once

#include <filesystem>
#include <span>

struct Mp3Rate {
  int kilobits;                   // a second
  bool fewerWhereEnough = false;  // a quiet moment takes less
};

// One channel. The file stands there whole or not at all.
void WriteMp3(const std::filesystem::path& file, std::span<const short> samples, int samplesPerSecond, Mp3Rate rate);
