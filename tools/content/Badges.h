// The badge catalogues "MathsBadges", "EnglishBadges", "TablesBadges" and "SpellBadges" from the one table of badges.
#pragma once

#include <map>

#include "Package.h"

// Catalogue name to document. Throws for a line that it does not understand.
std::map<std::string, std::string> MakeBadgeCatalogues(const std::string& table);
void PackBadges(PackagePart& part);
