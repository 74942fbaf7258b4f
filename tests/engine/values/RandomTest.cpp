#include <gmock/gmock.h>

#include <climits>
#include <set>
#include <vector>

#include "engine/values/Random.h"

TEST(Random, WholeNumbersFillTheirRangeEvenly) {
  std::vector<int> counts(6);
  for (int i = 0; i < 6000; ++i) ++counts.at(Random::Whole(-2, 4) + 2);
  EXPECT_THAT(counts, testing::Each(testing::AllOf(testing::Gt(800), testing::Lt(1200))));
  EXPECT_EQ(Random::Whole(5, 5), 5);
  EXPECT_EQ(Random::Whole(5, -5), 5);
  EXPECT_LT(Random::Whole(INT_MIN, INT_MAX), INT_MAX);
}

TEST(Random, ShuffleKeepsEverythingAndReachesEveryOrder) {
  std::set<std::vector<int>> orders;
  for (int i = 0; i < 300; ++i) {
    std::vector list = {1, 2, 3};
    Random::Shuffle(list);
    EXPECT_THAT(list, testing::UnorderedElementsAre(1, 2, 3));
    orders.insert(list);
  }
  EXPECT_EQ(orders.size(), 6u);
}

TEST(Random, StartsDifferentlyUnlessSeeded) {
  EXPECT_NE(RandomGenerator().Fraction(), RandomGenerator().Fraction());
  auto draw = [] {
    return std::vector{Random::Fraction(), RandomGenerator().Fraction(), RandomGenerator().Fraction()};
  };
  Random::Seed(7);
  auto first = draw();
  Random::Seed(7);
  EXPECT_EQ(draw(), first);
  EXPECT_NE(first[1], first[2]);
}
