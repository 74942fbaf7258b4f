#pragma once

#include <filesystem>
#include <span>

// One channel. The file stands there whole or not at all.
void WriteMp3(const std::filesystem::path& file, std::span<const short> samples, int samplesPerSecond, int kilobits);
