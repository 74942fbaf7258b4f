#pragma once

#include <string_view>

// Returns the length in seconds of a WAV or MP3 file, read from its headers, or 0 for anything else.
double SoundLength(std::string_view bytes);
