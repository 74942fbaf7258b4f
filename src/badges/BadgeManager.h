// The badges that the child has earned, and how far it is with the others.
// Not built yet
#pragma once

#include <string>

#include "core/Util.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

namespace BadgeManager {

// --- The back-to-school quests of this year
inline DateTime DateOfThisYear(int month, int day, int hour = 0) {
  return MakeDateTime(YearOf(Util::TimeNow()), month, day, hour);
}
inline DateTime StartingDateOfJanBackToSchoolChallenge() { return DateOfThisYear(1, 30); }
inline DateTime FirstDateUserShouldBeInGreenZoneJan() { return DateOfThisYear(2, 5); }
inline DateTime FinalDateUserShouldBeInGreenZoneJan() { return DateOfThisYear(2, 12); }
inline DateTime StartingDateOfSeptBackToSchoolChallenge() { return DateOfThisYear(9, 18, 23); }
inline DateTime FirstDateUserShouldBeInGreenZoneSept() { return DateOfThisYear(9, 25, 23); }
inline DateTime FinalDateUserShouldBeInGreenZoneSept() { return DateOfThisYear(10, 2, 23); }

inline bool CorrectLocaleForChallenge() { return false; }

// How many badges of the family were newly achieved.
inline Task<int> UpdateBadgeProgress(std::string family) { return Task<int>::Finished(0); }
inline Task<int> UpdateBadgeProgressWithData(std::string family, Json progress) { return Task<int>::Finished(0); }
inline Task<void> UpdateAllBadgesProgress() { return {}; }

}  // namespace BadgeManager
