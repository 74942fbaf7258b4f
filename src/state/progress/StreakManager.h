// The number of days in a row on which the child finished an exercise. Maths and times tables share one streak,
// english and spelling the other.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"
#include "state/document/StateSection.h"

namespace StreakManager {

// The member of "universal", by product id.
inline const std::array<std::string, 5> streakKey = {"", "streakMaths", "streakEnglish", "streakMaths",
                                                     "streakEnglish"};
const std::string& StreakKey();
// The sections of the two products that share this build's streak.
std::pair<StateSection, StateSection> ProductPair();

// The document's own object; made when it is missing.
Json GetStreakData();
void ResetStreak();

int GetDaysSinceLastWork();
// Yesterday alone was missed: the next exercise counts for it.
bool IsYesterdaysWork();
// The length today. May reset the streak, or hold it for a saver: call it once and keep the answer.
int GetCurrentStreak();

// Whether it can still be continued today, also with a saver of the same copy.
bool CanGoOn(const Json& streak, const Json& savers);

// A finished exercise counts.
Task<void> UpdateStreak(bool isYesterdaysWork);
void SetStreakToResetAfterNextExercise();

// Two copies of one streak as one, and whether it differs from the first; null when one of them is incomplete.
std::pair<Json, bool> CompareAndCombineStreaks(const Json& existingStreak, const Json& newStreak);

}  // namespace StreakManager
