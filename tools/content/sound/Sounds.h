#pragma once

#include "tools/content/Package.h"

// Recordings as they are, and the short effects of buttons, answers and stars, which are made here.
void PackSounds(PackagePart& part);

// The names of the effects and their WAV files.
std::vector<std::pair<std::string, std::string>> MakeEffects();
