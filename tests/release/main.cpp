// Each folder here is a program that plays all of some shipped content, which takes too long with the sanitizers:
// ./test --FOLDER [NAME]. It runs the suites that are called Shipped…, or those of their tests that have NAME in
// theirs.
#include <gtest/gtest.h>

#include <cstdio>

#include "release/ChosenName.h"

int main(int count, char** words) {
  GTEST_FLAG_SET(filter, "*Shipped*");
  testing::InitGoogleTest(&count, words);
  if (count > 1) Release::chosenName = words[1];
  const bool ofConcepts = Release::ChosenConcepts().first > 0 && !Release::testsTakeTheName;
  if (count > 1 && !Release::testsTakeTheName && !ofConcepts)
    GTEST_FLAG_SET(filter, std::string("*Shipped*") + words[1] + "*");
  const int result = RUN_ALL_TESTS();
  if (ofConcepts && !Release::hasPlayedThem) {
    std::printf("There is no question of %s.\n", words[1]);
    return 1;
  }
  return testing::UnitTest::GetInstance()->test_to_run_count() > 0 || count == 1 ? result : 1;
}
