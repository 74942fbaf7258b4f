#include <gtest/gtest.h>

#include <map>
#include <set>
#include <string>

#include "core/helpers/CollectionExtensions.h"

TEST(CollectionExtensions, SafeIndexStaysInTheList) {
  const std::vector<std::string> list = {"a", "b", "c"};
  EXPECT_EQ(GetSafeIndex(list, -3.7), "a");
  EXPECT_EQ(GetSafeIndex(list, 1.9), "b");
  EXPECT_EQ(GetSafeIndex(list, 1e300), "c");
  EXPECT_EQ(GetSafeIndex(std::vector<std::string>(), 1), "");
}

// Shuffle swaps each element with one from the whole list, which makes some orders more likely. This is how answers and
// tiles are meant to be mixed. Random::Shuffle mixes evenly.
TEST(CollectionExtensions, ShuffleReachesEveryOrderButNotEvenly) {
  Random::Seed(1);
  std::map<std::string, int> orders;
  for (int i = 0; i < 27000; ++i) {
    std::string list = "abc";
    orders[Shuffle(list)]++;
  }
  ASSERT_EQ(orders.size(), 6);
  EXPECT_NEAR(orders["abc"], 4000, 250);  // 4 of the 27 possible shuffles lead to this order
  EXPECT_NEAR(orders["bac"], 5000, 250);  // 5 of the 27 possible shuffles lead to this order
}

TEST(CollectionExtensions, IndexInAGridIsARowAndAColumn) {
  const std::vector<std::vector<int>> grid = {{1, 2}, {3, 2}};
  EXPECT_EQ(IndexOf(grid, 2), std::pair(0, 1));
  EXPECT_EQ(IndexOf(grid, 9), std::pair(-1, -1)) << "it isn't in the grid";
}

TEST(CollectionExtensions, ConditionsGetEachItemAndItsIndex) {
  const std::vector<int> numbers = {5, 6, 7};
  int calls = 0;
  auto isFirst = [&](int item, int index) {
    ++calls;
    return item == 5 && index == 0;
  };
  EXPECT_FALSE(Every(numbers, isFirst));
  EXPECT_EQ(calls, 2) << "the first item that doesn't match ends the search";
  EXPECT_TRUE(Some(numbers, [](int item, int index) { return item == 7 && index == 2; }));
  const std::vector<int> none;
  EXPECT_TRUE(Every(none, [](int, int) { return false; }));
}

TEST(CollectionExtensions, MissingItemsAreReplacedByADefaultValue) {
  const std::vector<int> numbers = {5, 6, 7};
  EXPECT_EQ(TryFind(numbers, [](int item) { return item > 5; }), 6);
  EXPECT_EQ(TryFind(numbers, [](int item) { return item > 9; }), 0);
  EXPECT_EQ(GetValue(std::map<std::string, int>{{"a", 3}}, "b"), 0);
}

TEST(CollectionExtensions, ListsCanBeFilteredAndConverted) {
  auto tens = [](int item) { return item / 10; };
  EXPECT_EQ(DistinctBy(std::vector{21, 11, 22, 31}, tens), (std::vector{21, 11, 31})) << "21 and 22 both have two tens";

  const std::vector<int> numbers = {5, 6, 7};
  const std::vector<int> fiveAndSeven = TryWhere(numbers, [](int item) { return item != 6; });
  EXPECT_EQ(ListQuery::Select(fiveAndSeven, [](int item) { return item * 0.5; }), (std::vector{2.5, 3.5}));
}
