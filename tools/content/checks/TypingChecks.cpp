// Checks typed numbers, fractions and words.
#include <algorithm>
#include <regex>

#include "RowCheck.h"

static std::string TypedNumberProblem(const CheckedRow& row) {
  static const std::regex number(R"([0-9]+(\.[0-9]+)?)");
  bool fits = row.a.size() <= 5 && std::regex_match(row.a, number);
  return fits ? "" : "the answer must be a number of up to five characters, without a minus";
}
ROW_CHECK("eqn", "maths tables", TypedNumberProblem)

static std::string TypedFractionProblem(const CheckedRow& row) {
  static const std::regex fraction("([1-9][0-9]* )?[1-9][0-9]*/[1-9][0-9]*");
  return std::regex_match(row.a, fraction) ? "" : "write the answer like 3/4 or 1 3/4";
}
ROW_CHECK("fraction", "maths", TypedFractionProblem)

static std::string TypedAnswerProblem(const CheckedRow& row) {
  bool fits = !row.a.empty() && std::ranges::all_of(Pieces(row.a, '|'), CanBeTyped);
  return fits ? "" : "each answer must be one word of up to 15 letters";
}
ROW_CHECK("typete", "english", TypedAnswerProblem)
