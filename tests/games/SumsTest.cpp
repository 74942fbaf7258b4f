#include <gtest/gtest.h>

#include <set>

#include "engine/values/Random.h"
#include "games/sums/Sums.h"

static Sums::Levels OneLevelOf(RangeData range) {
  const LevelData row{range, range, range, range};
  return {{row}, row};
}

// The table only has level 1, with numbers from 3 to 6. Each further level widens that range, but in rounds of
// multiplication, only every fifth level does. Rounds leave out the largest number.
TEST(GameSums, AreInRangeAndGrowBeyondTheLastLevel) {
  using Range = std::pair<int, int>;
  struct Case {
    std::string operation;
    int level;
    Range inRounds, singly;  // the smallest and the largest answer
  };
  const Case cases[] = {{"Plus", 1, {6, 10}, {6, 12}},        // numbers from 3 to 5 in rounds, and from 3 to 6 singly
                        {"Minus", 1, {0, 2}, {0, 3}},         // the same numbers
                        {"Divide", 1, {3, 5}, {3, 6}},        // the same numbers
                        {"Plus", 2, {2, 14}, {2, 16}},        // from 1 to 7, and from 1 to 8
                        {"Multiply", 4, {9, 25}, {9, 100}},   // from 3 to 5, and from 3 to 10
                        {"Multiply", 5, {4, 36}, {9, 121}}};  // from 2 to 6, and from 3 to 11
  Random::Seed(1);
  const Sums::Levels levels = OneLevelOf({.minX = 3, .maxX = 6, .minY = 3, .maxY = 6});
  for (const auto& [operation, level, rangeInRounds, rangeSingly] : cases) {
    SCOPED_TRACE(operation + std::to_string(level));
    std::set<int> answersInRounds, singleAnswers;
    for (int i = 0; i < 1000; ++i) {
      singleAnswers.insert(Sums::GenerateSum(levels, level, operation)->answer);
      int previousAnswer = -1;
      for (const Sums::Sum& sum : Sums::GenerateRound(levels, level, operation, 6)) {
        ASSERT_NE(sum.answer, previousAnswer);
        answersInRounds.insert(sum.answer);
        previousAnswer = sum.answer;
      }
    }
    EXPECT_EQ(Range(*answersInRounds.begin(), *answersInRounds.rbegin()), rangeInRounds);
    EXPECT_EQ(Range(*singleAnswers.begin(), *singleAnswers.rbegin()), rangeSingly);
  }
}

TEST(GameSums, NeedATable) {
  const Sums::Levels missingTable;
  EXPECT_TRUE(Sums::GenerateRound(missingTable, 1, "Plus", 6).empty());
  EXPECT_FALSE(Sums::GenerateSum(missingTable, 1, "Plus"));
}

// Rounds leave out zeros and the largest number.
TEST(GameSums, RoundIsTooShortIfThereIsOnlyOneSumUnlessThatIsOnePlusOne) {
  const Sums::Levels threeToFour = OneLevelOf({.minX = 3, .maxX = 4, .minY = 3, .maxY = 4});
  EXPECT_LT(Sums::GenerateRound(threeToFour, 1, "Plus", 6).size(), 6) << "3 + 3 is the only sum";
  const Sums::Levels zeroToTwo = OneLevelOf({.minX = 0, .maxX = 2, .minY = 0, .maxY = 2});
  EXPECT_EQ(Sums::GenerateRound(zeroToTwo, 1, "Plus", 6).size(), 6) << "the game widens this range";
}
