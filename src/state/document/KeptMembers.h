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

Rule Greater;           // the greater number or the later time wins
Rule GreaterOfAllSuch;  // the same for every member whose name ends in `member`
Rule ChosenLast;        // the later choice wins, by its timestamp

Rule AllWork;          // progress/WorkRecordMerge.cpp
Rule LevelThatCounts;  // KeptLevel.cpp

// KeptAchievements.cpp
Rule MasteredTables;
Rule EarnedMoreOften;
Rule BetterRecords;
Rule UnknownThings;
Rule BoughtPotions;

}  // namespace MergeRules
