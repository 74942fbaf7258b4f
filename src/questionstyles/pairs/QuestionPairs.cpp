#include "questionstyles/pairs/QuestionPairs.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "engine/values/Chars.h"
#include "engine/values/Random.h"

std::vector<pairs::Pair> pairs::Read(const Question& question) {
  std::vector<Pair> result;
  for (const std::string& field : {question.a, question.b, question.c, question.d}) {
    const bool isBlank = field.find_first_not_of("| ") == std::string::npos;
    if (isBlank) continue;
    const std::vector<std::string> parts = Chars::Split(field, "|");  // "cat" and "kitten"
    result.push_back({Chars::Trim(parts.front()), Chars::Trim(parts.back())});
  }
  if (result.empty()) throw std::invalid_argument("there is nothing to join");
  return result;
}

std::vector<int> pairs::ShuffledOrder(size_t count) {
  std::vector<int> order(count);
  std::iota(order.begin(), order.end(), 0);
  Random::Shuffle(order);
  if (std::ranges::is_sorted(order)) std::ranges::reverse(order);  // that order would give the answer away
  return order;
}
