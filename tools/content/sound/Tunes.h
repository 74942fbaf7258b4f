// Plays songs and effects that are written in ABC notation, as content/sounds/README.md explains.
#pragma once

#include "tools/content/LineReader.h"

// Adds the tunes of all .abc files below the folder as sounds. Only renders those that are new or have changed.
void PackTunesOf(PackagePart& part, const std::filesystem::path& folder);
