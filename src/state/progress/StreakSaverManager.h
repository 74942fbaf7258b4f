// Streak savers bridge days without work. A child earns one by exercises on five different days and holds two at most.
// While FeatureFlags::StreakSaverEnabled is off, all reads as none and nothing is stored.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/values/Json.h"
#include "engine/values/Members.h"

namespace StreakSaverManager {

inline constexpr int maximumStreakSavers = 2;
inline constexpr int maximumStreakSaverDays = 15;  // since the last day with work
inline constexpr char streakSaverIcon[] = "streakSaver";
inline constexpr char streakSaverBrokenIcon[] = "streakSaverBroken";

// The member of "universal", by product id.
inline const std::array<std::string, 5> streakSaverKey = {"", "streakSaverMaths", "streakSaverEnglish",
                                                          "streakSaverMaths", "streakSaverEnglish"};
const std::string& StreakSaverKey();

// --- What the document holds
struct Exercise {
  std::string exercise_type, attempt_date;
  RECORD(exercise_type, attempt_date)
};
struct Inactivity {
  std::string start_date, end_date;
  RECORD(start_date, end_date)
};
Json StreakSaverData();
void SetStreakSaverData(const Json& data);
int StreakSavers();
void SetStreakSavers(int count);
bool StreakSaverActive();
void SetStreakSaverActive(bool active);
bool FirstStreakSaverEarned();
void SetFirstStreakSaverEarned(bool earned);
std::vector<Exercise> Exercises();
void SetExercises(const std::vector<Exercise>& exercises);
std::vector<Inactivity> Inactivities();
void SetInactivities(const std::vector<Inactivity>& inactivities);

// --- What happened, until the learning zone has shown it. The first two are never stored.
bool SavingStreak();  // a broken streak is held for a saver
void SetSavingStreak(bool saving);
bool StreakReset();
void SetStreakReset(bool reset);
// In the document: the learning zone hands the saver out, and the app may be put away before that.
bool StreakSaverEarned();
void SetStreakSaverEarned(bool earned);

// --- What can be done
void AddStreakSaver();
void ActivateStreakSaver();
void UseStreakSaver();
// The exercise that just ended counts for the next saver; `onePerDay` only once a day.
void RecordExercise(bool onePerDay);
void RecordInactiveDays(const std::string& startDate, const std::string& endDate);
void ResetInactivity();
// Days that a clock which was ahead has bridged before they came. How many there were.
int ForgetInactivityFrom(int64_t day);
// Spends a saver: the days without work no longer break the streak.
void UpdateStreakWithInactiveDays();

}  // namespace StreakSaverManager
