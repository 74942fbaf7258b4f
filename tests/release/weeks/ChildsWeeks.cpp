// Five weeks with the shipped content and tuning. That's some weeks past the first Power-Up, word test or mastered
// table.
#include "support/SchoolChild.h"

class ShippedWeeks : public SchoolChild, public testing::WithParamInterface<std::string> {};

INSTANTIATE_TEST_SUITE_P(Products, ShippedWeeks, testing::Values("maths", "english", "tables", "spell"),
                         [](const auto& row) { return row.param; });

TEST_P(ShippedWeeks, HaveQuestionsEveryDayALessonEveryWeekAndAPowerUp) {
  constexpr int weeks = 5;
  ASSERT_NO_FATAL_FAILURE(Begin(GetParam(), /*age=*/7));
  Live(/*schoolDays=*/weeks * 5, /*exercisesPerDay=*/3);  // fails if the path offers no exercise
  if (product != "tables") EXPECT_GT(LearningAge(), placedLearningAge);

  const bool hasWeeklyLessons = product == "maths" || product == "english";
  if (!hasWeeklyLessons) return;
  EXPECT_NEAR(done["newThisWeek"], weeks, 1);
  EXPECT_GE(done["powerUp"], 1);
}

class ShippedFirstWeeks : public ShippedWeeks {};

INSTANTIATE_TEST_SUITE_P(Products, ShippedFirstWeeks, testing::Values("maths", "english"),
                         [](const auto& row) { return row.param; });

TEST_P(ShippedFirstWeeks, OnlyPractiseWhatAWeakBeginnerHasBeenTaught) {
  ASSERT_NO_FATAL_FAILURE(Begin(GetParam(), /*age=*/4, /*ahead=*/-2));
  for (int day = 1; day <= 25; ++day) {
    asked.clear();
    ASSERT_NO_FATAL_FAILURE(Live(/*schoolDays=*/1, /*exercisesPerDay=*/1));
    for (auto [id, times] : asked) {
      const int conceptId = Finish(QuestionDAO::Instance->GetQuestionFromId(id))->concept_id;
      const auto conceptAge = Finish(QuestionDAO::Instance->GetConceptFromId(conceptId))->kelvra_age;
      // After three lessons, the child is past the youngest concepts, and also practises easier ones.
      const bool isEasy = newConceptIds.size() > 2 && conceptAge->ToDouble() < placedLearningAge;
      const bool isTaught = newConceptIds.contains(conceptId);
      EXPECT_TRUE(isTaught || isEasy) << conceptId << " on day " << day;
    }
  }
  fmt::print("{}: placed at {}, {} lessons\n", product, placedLearningAge, newConceptIds.size());
}
