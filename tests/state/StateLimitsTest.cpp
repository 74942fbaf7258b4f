#include "StateFixture.h"
#include "state/progress/StreakManager.h"

using StateLimits = StateFixture;

// If a sum overflows, the sanitizer reports it.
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
  State::AddStars(5);
  Finish(StreakManager::UpdateStreak(false));
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 50'000'005);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::totalStarsOfAllProducts), 100'000'005);
  EXPECT_EQ(State::GetJsonPropertyList(StateKeys::workDuringWeek)[0].Get<int64_t>("unixTimestamp", 0), 4'102'444'800);
  const Json maths = State::currentState["maths"];
  const Json table = State::currentState["tables"]["timesTablesData"]["7"];
  EXPECT_EQ(maths["eventsLiked"], Json(50'000'000));
  EXPECT_EQ(maths["currentQuarter"], Json(-50'000'000));
  EXPECT_EQ(maths["exercisesCompletedByTypeId"]["3"], Json(50'000'000));
  EXPECT_EQ(maths["bombGameMultiplyHighestLevel"], Json(1'000));
  EXPECT_EQ(table["accuracyLearn"]["answered"], Json(50'000'000));
  EXPECT_EQ(State::GetJsonProperty("potionLastPurchased", "spell", 0), 1'773'100'800);
  EXPECT_EQ(State::GetJsonProperty("userid", "universal", 0), 2147483647);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::dateOfBirth), 1'500'000'000);
  EXPECT_EQ(State::GetJsonPropertyList(StateKeys::trickyQuestions)[0], 9'000'000'000'000'000);
}
