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

// Returns true for "Start with the biggest.", "Put the smallest last." and "Count back.", but not for "from the least
// to the greatest". If the question names several sizes, the first one decides.
static bool IsFalling(const std::string& question) {
  static const std::regex countdown("count (back|down)", std::regex::icase);
  static const std::regex size(R"((\b(?:end with|to) (?:the )?)?)"
                               R"((?:(biggest|greatest|largest)|smallest|lowest|fewest|the least))"
                               R"(((?: \w+)? last\b)?)",
                               std::regex::icase);
  std::smatch named;
  if (!std::regex_search(question, named, size)) return std::regex_search(question, countdown);
  const bool isBiggest = named[2].matched;
  const bool isAtTheEnd = named[1].matched || named[3].matched;
  return isBiggest != isAtTheEnd;
}

static std::string OrderingProblem(const CheckedRow& row) {
  auto tiles = FilledFields(row);
  if (tiles.size() < 2) return "give at least two tiles";
  if (!AllDiffer(tiles)) return "two tiles are the same";
  // "Build the mixed number." asks for its parts, which needn't be in order of size.
  if (row.question.contains("Build the")) return "";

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
