// Reads the pairs for questions where the child joins things up. Fields `a` to `d` are pairs: "cat|kitten".
#pragma once

#include <string>
#include <vector>

#include "data/records/Question.h"

namespace pairs {

struct Pair {
  std::string first, second;
};

// Skips blank fields. Throws if there's no pair at all.
std::vector<Pair> Read(const Question& question);
// Returns the numbers from 0 to `count` - 1 in random order. Two or more numbers never stay in their original order.
std::vector<int> ShuffledOrder(size_t count);

}  // namespace pairs
