// Songs and effects that are written in ABC notation: see content/sounds/README.md.
#pragma once

#include "tools/content/LineReader.h"

// The tunes of all .abc files below the folder, as sounds. One that was rendered before is kept.
void PackTunesOf(PackagePart& part, const std::filesystem::path& folder);
