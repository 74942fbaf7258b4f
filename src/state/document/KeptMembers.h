// Merges two copies of a section, member by member. The table in KeptMembers.cpp says how.
#pragma once

#include <string>

#include "engine/values/Json.h"

namespace KeptMembers {

// Merges what the table keeps from `other` into `section`, the winning copy. Returns true if that changed `section`.
bool Keep(Json section, const Json& other);

}  // namespace KeptMembers

// Each rule merges one member of `other` into `section`, and returns true if that changed anything.
namespace MergeRules {

using Rule = bool(Json section, const Json& other, const std::string& member);

Rule KeepGreater;          // the greater number or the later time wins
Rule KeepGreaterBySuffix;  // the same for every member whose name ends in `member`
Rule KeepLatestChoice;     // the later choice wins, by its timestamp

Rule MergeWorkRecords;   // progress/WorkRecordMerge.cpp
Rule KeepDecisiveLevel;  // KeptLevel.cpp

// KeptAchievements.cpp
Rule AddMasteredTables;
Rule MergeBadges;
Rule KeepBetterRecords;
Rule AddMissingBelongings;
Rule MergePotions;

}  // namespace MergeRules
