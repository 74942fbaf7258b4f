#include <gtest/gtest.h>

#include <set>

#include "engine/values/Random.h"
#include "games/sums/Sums.h"

static Sums::Levels OneLevelOf(RangeData range) {
  const LevelData row{range, range, range, range};
  return {{row}, row};
}

TEST(GameSums, AreInRangeAndGrowBeyondTheLastLevel) {
  struct Case {
    std::string operation;
    int level;
    std::pair<int, int> inRounds, singly;  // the smallest and the largest answer
  };
  const Case cases[] = {{"Plus", 1, {6, 10}, {6, 12}},      {"Minus", 1, {0, 2}, {0, 3}},
                        {"Divide", 1, {3, 5}, {3, 6}},      {"Plus", 2, {2, 14}, {2, 16}},
                        {"Multiply", 4, {9, 25}, {9, 100}}, {"Multiply", 5, {4, 36}, {9, 121}}};
  Random::Seed(1);
  const Sums::Levels levels = OneLevelOf({3, 6, 3, 6});
  for (const Case& one : cases) {
    SCOPED_TRACE(one.operation + std::to_string(one.level));
    std::set<int> inRounds, singly;
    for (int i = 0; i < 1000; ++i) {
      singly.insert(Sums::GenerateSum(levels, one.level, one.operation)->answer);
      int before = -1;
      for (const Sums::Sum& sum : Sums::GenerateRound(levels, one.level, one.operation, 6)) {
        ASSERT_NE(sum.answer, before);
        inRounds.insert(before = sum.answer);
      }
    }
    EXPECT_EQ(std::pair(*inRounds.begin(), *inRounds.rbegin()), one.inRounds);
    EXPECT_EQ(std::pair(*singly.begin(), *singly.rbegin()), one.singly);
  }
}

TEST(GameSums, NeedATableThatIsWideEnoughForARound) {
  EXPECT_TRUE(Sums::GenerateRound({}, 1, "Plus", 6).empty());
  EXPECT_FALSE(Sums::GenerateSum({}, 1, "Plus"));
  EXPECT_LT(Sums::GenerateRound(OneLevelOf({3, 4, 3, 4}), 1, "Plus", 6).size(), 6);
  EXPECT_EQ(Sums::GenerateRound(OneLevelOf({0, 2, 0, 2}), 1, "Plus", 6).size(), 6);
}
