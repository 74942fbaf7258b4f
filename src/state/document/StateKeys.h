// Keys for members of the child's document that several files use. Each key defines the name, section and type.
//
//   int points = CurrentStateManager::GetJsonProperty(StateKeys::points);
//   CurrentStateManager::SetJsonProperty(StateKeys::points, points - price);
//
// These keys belong to this folder. Other folders add theirs to the namespace, in a header of their own. If a member
// must not be lost when another device's copy has more stars, add it to the table in KeptMembers.cpp, too.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Decimal.h"
#include "engine/values/Json.h"
#include "state/document/StateSection.h"

template <class T>
struct StateKey {
  using Value = T;
  std::string_view property;
  StateSection section;

  // Returns the key of the same member in the section of another product.
  constexpr StateKey In(StateSection otherSection) const { return {property, otherSection}; }
  // Returns a key that reads the member whatever its type. The result is null if there's no such member.
  constexpr StateKey<Json> AsStored() const { return {property, section}; }
};

namespace StateKeys {

// The child
inline constexpr StateKey<int> userId{"userid", "universal"};
inline constexpr StateKey<std::string> username{"user", "universal"};
inline constexpr StateKey<std::string> apiToken{"token", "universal"};
inline constexpr StateKey<std::string> firstName{"name", "universal"};
inline constexpr StateKey<std::string> lastName{"lastName", "universal"};
inline constexpr StateKey<std::string> countryCode{"countryCode", "universal"};
inline constexpr StateKey<int64_t> countryCodeTimestamp{"countryCodeTimestamp", "universal"};  // when it last changed
inline constexpr StateKey<int64_t> dateOfBirth{"dateOfBirth", "universal"};
inline constexpr StateKey<Json> parentUserIds{"parentUserIds", "universal"};
inline constexpr StateKey<Json> walkthroughsCompleted{"walkthroughsCompleted", "universal"};

// The school
inline constexpr StateKey<Json> school{"school", "universal"};
inline constexpr StateKey<int> schoolId{"schoolId", "universal"};
inline constexpr StateKey<std::string> schoolName{"schoolName", "universal"};
inline constexpr StateKey<int> schoolCountryId{"schoolCountryId", "universal"};
inline constexpr StateKey<int> classId{"classid", productSection};
inline constexpr StateKey<std::string> className{"className", productSection};

// Settings
inline constexpr StateKey<bool> autoRead{"autoRead", productSection};
inline constexpr StateKey<Json> overlay{"overlay", productSection};
inline constexpr StateKey<bool> challengeMessaging{"challengeMessaging", "universal"};
inline constexpr StateKey<bool> challengesAreRun{"challengesAreRun", "universal"};  // set by the backend
inline constexpr StateKey<bool> christmasHidden{"christmasHidden", productSection};
inline constexpr StateKey<bool> healthyUsageEnabled{"healthyUsageEnabled", productSection};
inline constexpr StateKey<int> fuseLength{"fuseLength", "tables"};
// How long the fuses burn in the 60-second challenge, in seconds. The default is the longest.
inline constexpr int minFuseLength = 5, maxFuseLength = 9;
inline constexpr StateKey<int> monkeyManiaTime{"monkeyManiaTime", "maths"};
inline constexpr int defaultMonkeyManiaTime = 10;  // seconds
inline constexpr StateKey<bool> monkeyManiaTimerEnabled{"monkeyManiaTimerEnabled", "maths"};

// Learning
inline constexpr StateKey<Decimal> kelvraAge{"kelvraAge", productSection};
inline constexpr StateKey<Decimal> previousAge{"previousAge", productSection};
inline constexpr StateKey<Json> assessmentData{"assessmentData", productSection};
inline constexpr StateKey<bool> assessmentDone{"assessmentDone", productSection};
inline constexpr StateKey<bool> appCompletionMessageShown{"appCompletionMessageShown", productSection};
// True until the child is told that there are no more lessons.
inline constexpr StateKey<bool> appCompletionIsNews{"appCompletionIsNews", productSection};
inline constexpr StateKey<Json> conceptMistakes{"conceptMistakes", productSection};
inline constexpr StateKey<std::vector<int64_t>> trickyQuestions{"trickyQuestions", productSection};
inline constexpr StateKey<std::vector<int>> powerUpsCompleted{"powerUpsCompleted", productSection};
inline constexpr StateKey<int> currentAddedExtraId{"currentAddedExtraId", productSection};
inline constexpr StateKey<int> currentQuarter{"currentQuarter", productSection};
inline constexpr StateKey<int> currentQuarterAddedExtras{"currentQuarterAddedExtras", productSection};
inline constexpr StateKey<int> revisedTimes{"revisedTimes", productSection};
inline constexpr StateKey<int> sampleQuestionEndWeek{"sampleQuestionEndWeek", productSection};
inline constexpr StateKey<std::vector<int64_t>> sampleQuestionsCompleted{"sampleQuestionsCompleted", productSection};
inline constexpr StateKey<Json> timesTablesData{"timesTablesData", "tables"};
inline constexpr StateKey<int> timesTablesLevel{"timesTablesLevel", productSection};
inline constexpr StateKey<int64_t> dayExtraAdded{"dayExtraAdded", productSection};

// Stars and work
inline constexpr StateKey<int> points{"points", productSection};
inline constexpr StateKey<int> totalStarsEarned{"totalStarsEarned", productSection};
inline constexpr StateKey<int> totalStarsOfAllProducts{"totalStarsEarned", "universal"};
inline constexpr StateKey<Json> starsByDevice{"starsByDevice", productSection};  // keyed by device number
inline constexpr StateKey<int> starsThisWeek{"starsThisWeek", productSection};
inline constexpr StateKey<int> targetStars{"targetStars", productSection};
inline constexpr StateKey<std::vector<Json>> badges{"badges", productSection};
inline constexpr StateKey<std::vector<Json>> workDuringWeek{"workDuringWeek", productSection};
inline constexpr StateKey<std::vector<int64_t>> questionAnsweredArray{"questionAnsweredArray", productSection};
inline constexpr StateKey<int64_t> lastExerciseCompletedTimestamp{"lastExerciseCompletedTimestamp", productSection};
inline constexpr StateKey<int64_t> healthyUsageUnlocked{"healthyUsageUnlocked", productSection};
inline constexpr StateKey<bool> applyTarget{"applyTarget", productSection};
inline constexpr StateKey<int> eventsLiked{"eventsLiked", productSection};

// Rewards
inline constexpr StateKey<std::string> pet{"pet", "maths"};
inline constexpr StateKey<Json> accessoriesPurchased{"accessoriesPurchased", productSection};
inline constexpr StateKey<Json> adventDoors{"adventDoors", productSection};
inline constexpr StateKey<int> potionsPurchasedCount{"potionsPurchasedCount", "spell"};

}  // namespace StateKeys
