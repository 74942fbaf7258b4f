// Each folder here is a program that plays all of the shipped questions or lessons, for example, which would take too
// long with the sanitizers. ./test --FOLDER runs all its tests, and ./test --FOLDER NAME those with NAME in their
// names.
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <set>

#include "release/ChosenName.h"

namespace {

// Returns the filter for this folder's tests. The program also contains the players' own tests, but ./test runs those.
std::string TestsOfThisFolder(const std::string& name) {
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  std::set<std::string> patterns;
  for (int i = 0; i < all.total_test_suite_count(); i++) {
    const testing::TestSuite& suite = *all.GetTestSuite(i);
    for (int j = 0; j < suite.total_test_count(); j++) {
      const testing::TestInfo& test = *suite.GetTestInfo(j);
      const bool isOfThisFolder = std::string_view(test.file()).contains("tests/release/");
      if (!isOfThisFolder) continue;

      const std::string fullName = fmt::format("{}.{}", suite.name(), test.name());
      if (name.empty()) patterns.insert(fmt::format("{}.*", suite.name()));
      else if (fullName.contains(name)) patterns.insert(fullName);
    }
  }
  return fmt::format("{}", fmt::join(patterns, ":"));
}

}  // namespace

int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  if (count > 1) Release::chosenName = words[1];
  const bool choosesConcepts = Release::ChosenConcepts().first > 0 && !Release::testsTakeTheName;
  const bool choosesTests = !Release::testsTakeTheName && !choosesConcepts;
  const bool hasOwnFilter = GTEST_FLAG_GET(filter) != "*";
  if (!hasOwnFilter) {
    const std::string tests = TestsOfThisFolder(choosesTests ? Release::chosenName : "");
    if (tests.empty()) {
      std::printf("There is no such test.\n");
      return 1;
    }
    GTEST_FLAG_SET(filter, tests);
  }

  const int result = RUN_ALL_TESTS();
  if (choosesConcepts && !Release::hasPlayedThem) {
    std::printf("There is nothing to play for %s.\n", words[1]);
    return 1;
  }

  const bool hasRunTests = testing::UnitTest::GetInstance()->test_to_run_count() > 0;
  const bool isShard = std::getenv("GTEST_TOTAL_SHARDS");  // if few tests are split into shards, a shard may have none
  return hasRunTests || isShard ? result : 1;
}
