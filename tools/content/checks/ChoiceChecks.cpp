// Checks questions that ask for one of several answers, or for tiles in the right order.
#include <regex>

#include "RowCheck.h"

// Returns true for "5 cm" and "5 cm²", but not for "5 cm" and "5", because a child could take both for the same answer.
static bool HaveDifferentUnits(const std::string& first, const std::string& second) {
  const std::string_view firstUnit = UnitOf(first);
  const std::string_view secondUnit = UnitOf(second);
  return !firstUnit.empty() && !secondUnit.empty() && firstUnit != secondUnit;
}

static std::string MultipleChoiceProblem(const CheckedRow& row) {
  auto options = FilledFields(row);
  if (row.a.empty() || options.size() < 2) return "give the right answer and at least one wrong one";
  if (!AllDiffer(options)) return "two options are the same";
  auto right = AmountOf(row.a);
  for (const std::string& option : options) {
    if (option.contains('|')) return "an option can't contain a bar";
    auto amount = AmountOf(option);
    const bool hasSameValue = right && amount && IsSameAmount(*right, *amount);
    if (option != row.a && hasSameValue && !HaveDifferentUnits(option, row.a))
      return "the wrong option " + option + " has the same value as the right one";
  }
  const bool isTooEasy = row.inPlacement && options.size() < minPlacementOptions;
  return isTooEasy ? "too easy to guess for the placement test: give three options" : "";
}
ROW_CHECK("multiplechoice", "maths english tables", MultipleChoiceProblem)

static std::string TrueFalseProblem(const CheckedRow& row) {
  if (row.a != "true" && row.a != "false") return "the answer must be true or false";
  return row.inPlacement ? "too easy to guess for the placement test" : "";
}
ROW_CHECK("tf", "maths english tables", TrueFalseProblem)
ROW_CHECK("t/f", "maths english tables", TrueFalseProblem)

static std::string CopyProblem(const CheckedRow& row) {
  return FilledFields(row).size() < 2 ? "give at least two tiles" : "";
}
ROW_CHECK("copy", "maths english", CopyProblem)

// Returns true for "Start with the biggest." and "from greatest to smallest", but not for "from smallest to biggest".
static bool IsFalling(const std::string& question) {
  static const std::regex superlative("biggest|greatest|largest|smallest");
  std::smatch first;
  return std::regex_search(question, first, superlative) && first[0] != "smallest";
}

static std::string OrderingProblem(const CheckedRow& row) {
  auto tiles = FilledFields(row);
  if (tiles.size() < 2) return "give at least two tiles";
  if (!AllDiffer(tiles)) return "two tiles are the same";

  const bool isFalling = IsFalling(row.question);
  for (size_t i = 1; i < tiles.size(); ++i) {
    const std::string& first = tiles[i - 1];
    const std::string& second = tiles[i];
    const auto firstAmount = AmountOf(first);
    const auto secondAmount = AmountOf(second);
    const bool areComparable = firstAmount && secondAmount && UnitOf(first) == UnitOf(second);
    if (!areComparable) continue;
    const bool isWrongOrder = isFalling ? *firstAmount <= *secondAmount : *firstAmount >= *secondAmount;
    if (isWrongOrder) return first + " and " + second + " are in the wrong order";
  }
  return "";
}
ROW_CHECK("ordering", "maths english tables", OrderingProblem)
