// The badges that the child has earned, and how far it is with the others. Whoever changes something that a family of
// badges counts asks for its update:
//
//   int newBadges = co_await BadgeManager::UpdateBadgeProgress("TOTALSTARSEARNED");
//
// The child's document has an entry for each badge that is open to it, in "badges" of the product's section:
//   "id", "progress" (0 to 100; a count for CLEARTRICKYQUESTIONS), "achieved" (when), "recentlyAchieved" (until the
//   badge pages have shown it), "achievedHistory" (when, for badges that can be earned again), "dateProgressed" (the
//   day that last counted for a weekly streak)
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

Json EntryOf(const std::vector<Json>& entries, int32_t badgeId);  // null without one

// --- The catalogue (BadgeCatalogue.cpp)
inline std::vector<Badge> badges;  // of the build's product; empty until the first use
bool CheckBadgesAreLoaded();
std::vector<Badge> GetFamily(const std::string& badgeType);  // in the catalogue's order
int GetPercentage(float numerator, float denominator);

inline int badgesEarnedBetweenLZViews = 0;  // the learning zone tells of them and begins again at 0
inline std::string badgeCategoryToShow;     // on which the badge pages open next; empty: their own choice

inline constexpr int starsRequiredForSummerChallenge = 750, reducedStarsRequiredForSummerChallenge = 600;
inline constexpr int starsRequiredForSpringChallenge = 450, reducedStarsRequiredForSpringChallenge = 350;
inline constexpr int starsRequiredForAutumnChallenge = 250;
inline constexpr int mathsSpringChallengeId = 275, englishSpringChallengeId = 278;
inline constexpr int mathsSummerChallengeId = 258, englishSummerChallengeId = 261;
inline constexpr int mathsAutumnChallengeId = 266;
inline constexpr int firstWeekdayStreakBadgeId = 140, firstWeekendStreakBadgeId = 135;

// --- Updates (BadgeProgress.cpp). They may overlap. When another child signs in meanwhile, they write nothing more.
Task<int> UpdateBadgeProgress(std::string badgeType);  // how many were newly achieved
Task<void> UpdateAllBadgesProgress();
Task<void> CreateAllRequiredBadgeEntries();

// --- Which badges are open to the child (BadgeAvailability.cpp)
bool AreBadgePrerequisitesMet(const Badge& badge, bool ignorePrerequisites);
// Adds the entries of open badges, and takes away those of closed ones without progress. Whether any was added.
bool CreateRequiredBadgeJsonEntries(const std::vector<Badge>& badgesToCheck);

// The learning ages at which a child has so many questions a day.
struct XADayBand {
  Decimal lower;
  std::optional<Decimal> upper;  // none: no end
  bool Contains(Decimal age) const { return age >= lower && (!upper || age < *upper); }
};
XADayBand GetLowerAndUpperXADayThresholdBounds(int xADay);

// --- Badges for days on which something was done at least once (BadgeDays.cpp): "earlyBird" counts for "EARLYBIRD"
void UpdateOneProgressionPerDayBadge(const std::string& badgeTypeCamelCase);
void UpdateTimeDependentBadgeProgress(const std::string& badgeTypeCamelCase, int hour1, int hour2);
int64_t GetDayWhenBadgeProgressed(const std::string& badgeTypeCamelCase);  // 0: never
void UpdateDayWhenBadgeProgressed(const std::string& badgeTypeCamelCase);

// --- Seasonal challenges (BadgeChallenges.cpp). All dates are of this year, by the device's clock.
inline DateTime DateOfThisYear(int month, int day, int hour = 0) {
  return MakeDateTime(YearOf(Clock::Local()), month, day, hour);
}
inline DateTime StartingDateOfJanBackToSchoolChallenge() { return DateOfThisYear(1, 30); }
inline DateTime FirstDateUserShouldBeInGreenZoneJan() { return DateOfThisYear(2, 5); }
inline DateTime FinalDateUserShouldBeInGreenZoneJan() { return DateOfThisYear(2, 12); }
inline DateTime StartingDateOfSeptBackToSchoolChallenge() { return DateOfThisYear(9, 18, 23); }
inline DateTime FirstDateUserShouldBeInGreenZoneSept() { return DateOfThisYear(9, 25, 23); }
inline DateTime FinalDateUserShouldBeInGreenZoneSept() { return DateOfThisYear(10, 2, 23); }

bool IsRunByBackend(const std::string& badgeType);  // the child registers there, and the backend counts
bool CorrectLocaleForChallenge();
bool YoungerChallengeUser();
int StarsRequiredForSpringChallenge();
int StarsRequiredForSummerChallenge();
inline int StarsRequiredForAutumnChallenge() { return starsRequiredForAutumnChallenge; }

// The flags of the two back-to-school weeks, which the learning zone sets: "backToSchoolJan2026Earned".
std::pair<std::string, std::string> BackToSchoolFlags(bool isJanuary);
inline std::string firstPeriodBackToSchoolUserJsonProperty, secondPeriodBackToSchoolUserJsonProperty;
std::pair<std::string, std::string> GetDateAppropriateBackToSchoolUserJsonValue();
bool IsBackToSchoolOpen();

// Copies the backend's figures into a family's entries. How many were newly achieved (BadgeProgress.cpp).
Task<int> UpdateBadgeProgressWithData(std::string badgeType, Json data);
// Takes away the entries of challenges that can no longer be earned.
Task<void> RemoveAllRequiredBadgeEntries();
void RemoveRequiredBadgeEntries(const std::vector<Badge>& badgesToCheck);

}  // namespace BadgeManager
