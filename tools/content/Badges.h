// The badge catalogues "MathsBadges", "EnglishBadges", "TablesBadges" and "SpellBadges", and a picture under each
// badge's key, from the files in content/badges.
#pragma once

#include "LineReader.h"

// Throws for lines that it does not understand, and for an id that stands twice.
void AddBadges(PackagePart& part, const SourceLines& lines);
