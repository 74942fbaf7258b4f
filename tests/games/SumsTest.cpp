#include <gtest/gtest.h>

#include <set>

#include "engine/values/Random.h"
#include "games/sums/Sums.h"

static Sums::Levels OneLevelOf(RangeData range) {
  const LevelData row{range, range, range, range};
  return {{row}, row};
}

// Here, level 1 has numbers from 3 to 6, and higher levels have a wider range (in rounds of multiplication, only from
// level 5). Rounds leave out the largest number.
TEST(GameSums, AreInRangeAndGrowBeyondTheLastLevel) {
  using Range = std::pair<int, int>;
  struct Case {
    std::string operation;
    int level;
    Range inRounds, singly;  // the smallest and the largest answer
  };
  const Case cases[] = {{"Plus", 1, {6, 10}, {6, 12}},      {"Minus", 1, {0, 2}, {0, 3}},
                        {"Divide", 1, {3, 5}, {3, 6}},      {"Plus", 2, {2, 14}, {2, 16}},
                        {"Multiply", 4, {9, 25}, {9, 100}}, {"Multiply", 5, {4, 36}, {9, 121}}};
  Random::Seed(1);
  const Sums::Levels levels = OneLevelOf({3, 6, 3, 6});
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

TEST(GameSums, NeedATableThatIsWideEnoughForARound) {
  EXPECT_TRUE(Sums::GenerateRound({}, 1, "Plus", 6).empty());
  EXPECT_FALSE(Sums::GenerateSum({}, 1, "Plus"));
  EXPECT_LT(Sums::GenerateRound(OneLevelOf({3, 4, 3, 4}), 1, "Plus", 6).size(), 6) << "3 + 3 is the only sum";
  // This range would only have 1 + 1, so the game widens it.
  EXPECT_EQ(Sums::GenerateRound(OneLevelOf({0, 2, 0, 2}), 1, "Plus", 6).size(), 6);
}
