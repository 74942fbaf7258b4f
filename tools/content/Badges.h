// Packs the badge catalogues "MathsBadges", "EnglishBadges", "TablesBadges" and "SpellBadges" from the files in
// content/badges, with a picture under each badge's key.
#pragma once

#include "LineReader.h"

// Throws if a line can't be parsed, or if two badges have the same ID.
void AddBadges(PackagePart& part, const SourceLines& lines);
