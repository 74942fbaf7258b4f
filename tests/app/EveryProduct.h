// For tests that run once in each product. Random numbers are the same in every run; --gtest_random_seed=N varies them.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/values/Random.h"

class EveryProduct : public testing::WithParamInterface<std::string> {
 protected:
  static unsigned Seed() { return 7 + unsigned(GTEST_FLAG_GET(random_seed)); }
};

// Returns the kind of exercise in which children meet new topics.
inline std::string ExerciseWithNewTopics(const std::string& product) {
  if (product == "tables") return "learn";
  if (product == "spell") return "words";
  return "newThisWeek";
}

#define FOR_EVERY_PRODUCT(Suite)                                                                    \
  INSTANTIATE_TEST_SUITE_P(Products, Suite, testing::Values("maths", "english", "tables", "spell"), \
                           [](const auto& row) { return row.param; });
