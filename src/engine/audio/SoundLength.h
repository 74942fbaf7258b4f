#pragma once

#include <string_view>

// How many seconds a WAV or MP3 file lasts, read from its headers; 0 for anything else.
double SoundLength(std::string_view bytes);
