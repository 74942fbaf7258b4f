#pragma once

#include "tools/content/Package.h"

// Packs recordings as they are, and generates the short effects for buttons, answers and stars.
void PackSounds(PackagePart& part);

// Returns the names of the effects, with their WAV files.
std::vector<std::pair<std::string, std::string>> MakeEffects();
