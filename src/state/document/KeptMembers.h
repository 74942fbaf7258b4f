// What two copies of a section keep of each other, member by member: the table in KeptMembers.cpp.
#pragma once

#include <string>

#include "engine/values/Json.h"

namespace KeptMembers {

// `section` is the copy that goes on. Adds what only the other one knows, and says whether there was any.
bool Keep(Json section, const Json& other);

}  // namespace KeptMembers

// Each makes one member of both copies one, and does what Keep does.
namespace MergeRules {

using Rule = bool(Json section, const Json& other, const std::string& member);

Rule Greater;           // or the later time
Rule GreaterOfAllSuch;  // of each member whose name ends so
Rule ChosenLast;        // by the member's own time stamp

Rule AllWork;          // progress/WorkRecordMerge.cpp
Rule LevelThatCounts;  // KeptLevel.cpp

// KeptAchievements.cpp
Rule MasteredTables;
Rule EarnedMoreOften;
Rule BetterRecords;
Rule UnknownThings;
Rule BoughtPotions;

}  // namespace MergeRules
