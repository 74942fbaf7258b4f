// Keeps track of the badges that the child has earned, and of the progress towards the others. If you change something
// that a family of badges counts, update that family:
//
//   int newBadges = co_await BadgeManager::UpdateBadgeProgress("TOTALSTARSEARNED");
//
// The child's document has an entry for each badge that is open to them, in "badges" in the product's section:
//   "id", "progress" (0 to 100; a count for CLEARTRICKYQUESTIONS), "achieved" (when), "recentlyAchieved" (until the
//   badge pages have shown it), "achievedHistory" (when, for badges that can be earned again), "dateProgressed" (the
//   day that last counted for a weekly streak). Challenges run by the backend also have its figures.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "badges/Badge.h"
#include "core/Util.h"
#include "engine/tasks/Task.h"
#include "engine/values/Clock.h"
#include "engine/values/Json.h"

namespace BadgeManager {

Json EntryOf(const std::vector<Json>& entries, int32_t badgeId);  // null if there's no entry
// Returns true even if the badge was earned and then lost again.
inline bool WasEverEarned(const Json& entry) { return entry.Has("achieved") || entry.Has("achievedHistory"); }

// --- The catalogue (BadgeCatalogue.cpp)
inline std::vector<Badge> badges;  // this product's badges; empty until they're first needed
bool CheckBadgesAreLoaded();       // loads them if necessary; returns false if there are none
std::vector<Badge> GetBadgesOfType(const std::string& badgeType);  // in the catalogue's order
int GetPercentage(float numerator, float denominator);

inline int badgesEarnedBetweenLZViews = 0;  // the learning zone announces them and then sets this to 0
inline std::string badgeCategoryToShow;     // the category to show next; if empty, the badge pages choose one

inline constexpr int starsRequiredForSummerChallenge = 750, reducedStarsRequiredForSummerChallenge = 600;
inline constexpr int starsRequiredForSpringChallenge = 450, reducedStarsRequiredForSpringChallenge = 350;
inline constexpr int starsRequiredForAutumnChallenge = 250;
inline constexpr int mathsSpringChallengeId = 275, englishSpringChallengeId = 278;
inline constexpr int mathsSummerChallengeId = 258, englishSummerChallengeId = 261;
inline constexpr int mathsAutumnChallengeId = 266;
inline constexpr int firstWeekdayStreakBadgeId = 140, firstWeekendStreakBadgeId = 135;

// --- Updates (BadgeProgress.cpp). They can run at the same time, and stop if another child signs in.
Task<int> UpdateBadgeProgress(std::string badgeType);  // returns the number of new badges
Task<void> UpdateAllBadgesProgress();
Task<void> CreateAllRequiredBadgeEntries();

// --- Which badges are open to the child (BadgeAvailability.cpp)
// Returns true if the badge is open to this child now. `ignorePrerequisites` only skips the badges to be earned first.
bool AreBadgePrerequisitesMet(const Badge& badge, bool ignorePrerequisites);
// Adds entries for open badges, and removes those of closed badges without progress. Returns true if it added any.
bool CreateRequiredBadgeJsonEntries(const std::vector<Badge>& badgesToCheck);

// The range of learning ages in which a child gets a certain number of questions a day.
struct XADayBand {
  Decimal lower;
  std::optional<Decimal> upper;  // null if there's no upper limit
  bool Contains(Decimal age) const { return age >= lower && (!upper || age < *upper); }
};
XADayBand GetLowerAndUpperXADayThresholdBounds(int xADay);

// --- Badges that count days, each only once (BadgeDays.cpp). The family "EARLYBIRD" is passed as "earlyBird".
void UpdateOneProgressionPerDayBadge(const std::string& badgeTypeCamelCase);
void UpdateTimeDependentBadgeProgress(const std::string& badgeTypeCamelCase, int hour1, int hour2);
int64_t GetDayWhenBadgeProgressed(const std::string& badgeTypeCamelCase);  // 0 if never
void UpdateDayWhenBadgeProgressed(const std::string& badgeTypeCamelCase);

// --- Seasonal challenges (BadgeChallenges.cpp). All dates are in the current year, by the device's clock.
inline DateTime DateOfThisYear(int month, int day, int hour = 0) {
  return MakeDateTime(YearOf(Clock::Local()), month, day, hour);
}
// The back-to-school challenge has two weeks, with a target for each. The first lasts from the starting date to the
// "first date", and the second from there to the "final date".
inline DateTime StartingDateOfJanBackToSchoolChallenge() { return DateOfThisYear(1, 30); }
inline DateTime FirstDateUserShouldBeInGreenZoneJan() { return DateOfThisYear(2, 5); }
inline DateTime FinalDateUserShouldBeInGreenZoneJan() { return DateOfThisYear(2, 12); }
inline DateTime StartingDateOfSeptBackToSchoolChallenge() { return DateOfThisYear(9, 18, 23); }
inline DateTime FirstDateUserShouldBeInGreenZoneSept() { return DateOfThisYear(9, 25, 23); }
inline DateTime FinalDateUserShouldBeInGreenZoneSept() { return DateOfThisYear(10, 2, 23); }

bool IsRunByBackend(const std::string& badgeType);  // true if the backend registers children and measures progress
bool CorrectLocaleForChallenge();                   // true if the child can take part in the backend's challenges
bool YoungerChallengeUser();
int StarsRequiredForSpringChallenge();
int StarsRequiredForSummerChallenge();
inline int StarsRequiredForAutumnChallenge() { return starsRequiredForAutumnChallenge; }

// Returns the names of the flags that the learning zone sets for the two back-to-school weeks, such as
// "backToSchoolJan2026Earned".
std::pair<std::string, std::string> BackToSchoolFlagNames(bool isJanuary);
// Returns the names of the current challenge's flags, and also stores them in these variables.
inline std::string firstPeriodBackToSchoolUserJsonProperty, secondPeriodBackToSchoolUserJsonProperty;
std::pair<std::string, std::string> GetDateAppropriateBackToSchoolUserJsonValue();
// Returns when the child joined: today if there's no date, or long ago if it can't be read. Only children who joined
// before the back-to-school challenge started can take part in it.
DateTime DateJoined();
bool IsBackToSchoolOpen();

// Copies the backend's figures into a family's entries, and returns the number of new badges (BadgeProgress.cpp).
Task<int> UpdateBadgeProgressWithData(std::string badgeType, Json data);
// These remove the entries of challenges that the child can no longer complete.
Task<void> RemoveAllRequiredBadgeEntries();
void RemoveRequiredBadgeEntries(const std::vector<Badge>& badgesToCheck);

}  // namespace BadgeManager
