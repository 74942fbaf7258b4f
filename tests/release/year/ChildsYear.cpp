// Simulates children who use the real app for a school year of 42 weeks, and prints figures: ./test --year [maths_7_3]
#include "support/SchoolChild.h"

namespace {

struct Year {
  std::string product;
  int age, exercisesADay;
};

class ShippedYear : public SchoolChild, public testing::WithParamInterface<Year> {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Children, ShippedYear,
                         testing::Values(Year{"maths", 4, 1}, Year{"maths", 7, 1}, Year{"maths", 7, 3},
                                         Year{"maths", 12, 1}, Year{"english", 4, 1}, Year{"english", 10, 1},
                                         Year{"english", 10, 3}, Year{"spell", 4, 1}, Year{"spell", 7, 1},
                                         Year{"spell", 7, 3}, Year{"tables", 7, 1}),
                         [](const auto& row) {
                           return fmt::format("{}_{}_{}", row.param.product, row.param.age, row.param.exercisesADay);
                         });

TEST_P(ShippedYear, HasQuestionsEveryDay) {
  const auto [name, age, exercisesADay] = GetParam();
  ASSERT_NO_FATAL_FAILURE(Begin(name, age));
  const double firstAbility = ability;
  constexpr int weeks = 42, schoolDaysPerWeek = 5;
  Live(weeks * schoolDaysPerWeek, exercisesADay);  // fails if the path offers no exercise

  int answers = 0;
  for (auto [id, times] : asked) answers += times;
  fmt::print(
      "{}, {} a day: ability {:.1f} to {:.1f}, learning age {:.2f} to {:.2f}, {} lessons, a question {:.1f} times\n",
      name, exercisesADay, firstAbility, ability, placedLearningAge, LearningAge(), newConceptIds.size(),
      double(answers) / double(asked.size()));
  std::fflush(stdout);  // because the next child takes minutes
}
