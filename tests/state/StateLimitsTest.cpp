#include "StateFixture.h"
#include "state/progress/StreakManager.h"

using StateLimits = StateFixture;

TEST_F(StateLimits, ImpossibleCountsAndTimesAreLimitedButIdsAreNot) {
  State::currentState = State::DocumentOf({.json = R"({
    "universal":{"userid":2147483647, "dateOfBirth":1500000000, "totalStarsEarned":2147483647,
      "streakMaths":{"currentStreak":2147483647,"start":-2147483648,"workLastDone":2147483647,
        "inactiveDays":2147483647}},
    "maths":{"points":2147483647, "totalStarsEarned":2147483647, "starsThisWeek":2147483647,
      "earlyBirdDayCountMaths":2147483647, "eventsLiked":2147483647, "currentQuarter":-2147483648,
      "exercisesCompletedByTypeId":{"3":2147483647}, "bombGameMultiplyHighestLevel":2147483647, "trickyQuestions":[9000000000000000],
      "workDuringWeek":[{"unixTimestamp":9223372036854775807,"points":2147483647}]},
    "spell":{"totalStarsEarned":2147483647, "potionLastPurchased":1773100800},
    "tables":{"timesTablesData":{"7":{"accuracyLearn":{"answered":2147483647,"correct":2147483647}}}}})"});
  constexpr int maxCount = 50'000'000, maxLevel = 1'000;
  const Json maths = State::currentState["maths"];
  const Json answers = State::currentState["tables"]["timesTablesData"]["7"]["accuracyLearn"];
  for (const char* count : {"eventsLiked", "earlyBirdDayCountMaths"}) EXPECT_EQ(maths[count], Json(maxCount)) << count;
  EXPECT_EQ(maths["currentQuarter"], Json(-maxCount));
  EXPECT_EQ(maths["exercisesCompletedByTypeId"]["3"], Json(maxCount));
  EXPECT_EQ(maths["bombGameMultiplyHighestLevel"], Json(maxLevel));
  for (const char* count : {"answered", "correct"}) EXPECT_EQ(answers[count], Json(maxCount)) << count;

  constexpr int64_t year2100 = 4'102'444'800;
  EXPECT_EQ(State::GetJsonPropertyList(StateKeys::workDuringWeek)[0].Get<int64_t>("unixTimestamp", 0), year2100);
  EXPECT_EQ(State::GetJsonProperty("potionLastPurchased", "spell", 0), 1'773'100'800) << "a possible time stays";
  EXPECT_EQ(State::GetJsonProperty(StateKeys::dateOfBirth), 1'500'000'000);

  EXPECT_EQ(State::GetJsonProperty("userid", "universal", 0), 2147483647);
  EXPECT_EQ(State::GetJsonPropertyList(StateKeys::trickyQuestions)[0], 9'000'000'000'000'000);

  // These add to the other counts in the document. If a sum overflows, the sanitizer reports it.
  State::AddStars(5);
  Finish(StreakManager::UpdateStreak(false));
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), maxCount + 5);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsOfAllProducts), (maxCount + 5) + maxCount) << "maths and spell";
}
