// Each folder here is a program that plays all of some shipped content, which takes too long with the sanitizers:
// ./test --FOLDER [NAME]. It runs the suites that are called Shipped…, or those of their tests that have NAME in
// theirs.
#include <gtest/gtest.h>

#include "release/ChosenName.h"

int main(int count, char** words) {
  GTEST_FLAG_SET(filter, "*Shipped*");
  testing::InitGoogleTest(&count, words);
  if (count > 1) Release::chosenName = words[1];
  if (count > 1 && !Release::testsTakeTheName) GTEST_FLAG_SET(filter, std::string("*Shipped*") + words[1] + "*");
  const int result = RUN_ALL_TESTS();
  return testing::UnitTest::GetInstance()->test_to_run_count() > 0 || count == 1 ? result : 1;
}
