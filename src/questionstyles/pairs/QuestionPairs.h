// The pairs of the styles that join things: each of `a` to `d` is one, "cat|kitten".
#pragma once

#include <string>
#include <vector>

#include "data/records/Question.h"

namespace pairs {

struct Pair {
  std::string first, second;
};

// Blank fields are left out. Throws when no pair is left.
std::vector<Pair> Read(const Question& question);
// The numbers from 0 up to, but without, `count`, of which two or more never stand in their own order.
std::vector<int> MixedOrder(size_t count);

}  // namespace pairs
