// The number of days in a row on which the child finished an exercise. Maths and times tables share one streak,
// english and spelling the other.
#pragma once

#include <array>
#include <string>
#include <utility>

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"
#include "state/document/StateSection.h"

namespace StreakManager {

// The two streaks: their members in "universal", and the products that share each streak.
struct SharedStreak {
  const char *name, *savers;
  std::array<StateSection, 2> products;
};
inline constexpr SharedStreak sharedStreaks[] = {{"streakMaths", "streakSaverMaths", {"maths", "tables"}},
                                                 {"streakEnglish", "streakSaverEnglish", {"english", "spell"}}};

// The streak's member in "universal", indexed by product ID.
inline const std::array<std::string, 5> streakKey = {"", "streakMaths", "streakEnglish", "streakMaths",
                                                     "streakEnglish"};
const std::string& StreakKey();
// The sections of the two products that share this build's streak.
std::pair<StateSection, StateSection> StreakSections();

// Returns the streak object in the document, and creates it if it's missing.
Json GetStreakData();
void ResetStreak();

int GetDaysSinceLastWork();
// Returns true if only yesterday was missed, and the streak is longer than a day. The next exercise then counts for
// yesterday.
bool IsYesterdaysWork();
// Returns the streak's length today. This may reset the streak or mark it to be saved by a saver, so call it once and
// keep the result.
int GetCurrentStreak();

// Returns true if the streak can still be continued today, perhaps by using a saver. Both arguments must come from the
// same copy of the document.
bool CanContinue(const Json& streak, const Json& savers);

// Counts a finished exercise.
Task<void> UpdateStreak(bool isYesterdaysWork);
void SetStreakToResetAfterNextExercise();

// Merges two copies of one streak. Also returns true if the result may differ from the first copy. If either copy is
// incomplete, the result is null.
std::pair<Json, bool> CompareAndCombineStreaks(const Json& existingStreak, const Json& newStreak);

}  // namespace StreakManager
