// Streak savers bridge days without work. A child earns one by doing exercises on five different days, and can hold up
// to two. While FeatureFlags::StreakSaverEnabled is off, there are no savers, and nothing is stored.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/values/Json.h"
#include "engine/values/Members.h"

namespace StreakSaverManager {

inline constexpr int maximumStreakSavers = 2;
inline constexpr int maximumStreakSaverDays = 15;  // how long after the last day with work a saver can still be used
inline constexpr char streakSaverIcon[] = "streakSaver";
inline constexpr char streakSaverBrokenIcon[] = "streakSaverBroken";

// The savers' member in "universal", indexed by product ID.
inline const std::array<std::string, 5> streakSaverKey = {"", "streakSaverMaths", "streakSaverEnglish",
                                                          "streakSaverMaths", "streakSaverEnglish"};
const std::string& StreakSaverKey();

// --- Stored in the document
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

// --- News for the learning zone, kept until the child has seen it. The first two flags are never stored.
bool SavingStreak();  // the streak is broken, but a saver can still save it
void SetSavingStreak(bool saving);
bool StreakReset();
void SetStreakReset(bool reset);
// Stored in the document, because the app may be closed before the learning zone hands out the saver.
bool StreakSaverEarned();
void SetStreakSaverEarned(bool earned);

// --- Actions
void AddStreakSaver();
void ActivateStreakSaver();
void UseStreakSaver();
// Counts the exercise that has just ended towards the next saver. With `onePerDay`, only the first one each day counts.
void RecordExercise(bool onePerDay);
void RecordInactiveDays(const std::string& startDate, const std::string& endDate);
void ResetInactivity();
// Forgets the bridged days from `day` on, and returns how many there were. If the clock was ahead, savers may have
// bridged days that are still to come.
int RemoveInactiveDaysSince(int64_t day);
// Uses up a saver, so that the days without work no longer break the streak.
void UpdateStreakWithInactiveDays();

}  // namespace StreakSaverManager
