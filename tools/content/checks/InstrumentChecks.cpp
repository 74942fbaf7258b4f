// Checks questions with scales, a protractor or a ruler.
#include <algorithm>
#include <cmath>

#include "RowCheck.h"

namespace instruments {

constexpr size_t slots = 5;
using Weights = std::optional<std::vector<double>>;

// Returns the total weight of every possible selection of weights, except the empty one.
static std::vector<double> Totals(const std::vector<double>& weights) {
  std::vector<double> totals = {0};
  for (double weight : weights)
    for (size_t i = 0, count = totals.size(); i < count; ++i) totals.push_back(totals[i] + weight);
  totals.erase(totals.begin());
  return totals;
}

static std::string BalanceProblem(const CheckedRow& row, const std::vector<double>& left,
                                  const std::vector<double>& right) {
  if (!row.d.empty() && row.d != "garden" && row.d != "kitchen") return "the scene must be garden or kitchen";
  for (double one : Totals(left))
    for (double other : Totals(right))
      if (IsSameAmount(one, other)) return FollowUpProblem(row);
  return "these weights can't balance the scales, with five a side at most";
}

static Weights EqualWeights(const std::string& side) {
  const auto parts = Pieces(side, '|');
  if (parts.size() < 2 || parts.size() > 3 || (parts.size() == 3 && !parts[2].starts_with('#'))) return {};
  const double weight = parts[0].find_first_not_of("0123456789.") == side.npos ? AmountOf(parts[0]).value_or(0) : 0;
  const int count = WholeNumber(parts[1]).value_or(-1);
  return weight > 0 && count >= 0 && count <= int(slots) ? Weights(std::vector(slots, weight)) : Weights();
}

static std::string ScalesProblem(const CheckedRow& row) {
  const Weights left = EqualWeights(row.a), right = EqualWeights(row.b);
  if (!left || !right) return "write each side as weight|number on the scales at first|picture, such as 2|1|#apple";
  return BalanceProblem(row, *left, *right);
}
ROW_CHECK("scales", "maths", ScalesProblem)

static Weights DifferentWeights(const std::string& side) {
  const auto parts = Pieces(side, '|');
  if (parts.size() != 2) return {};
  const auto names = Pieces(parts[0], ',');
  const auto weights = WholeNumbers(parts[1], ',');
  if (!weights || weights->empty() || weights->size() != names.size() || names.size() > slots) return {};
  for (size_t i = 0; i < names.size(); ++i)
    if (!names[i].starts_with('#') || (*weights)[i] < 1) return {};
  return std::vector<double>(weights->begin(), weights->end());
}

static std::string MixedScalesProblem(const CheckedRow& row) {
  const Weights left = DifferentWeights(row.a), right = DifferentWeights(row.b);
  if (!left || !right) return "write each side as up to five pictures and their whole weights, such as #cat,#dog|2,3";
  return BalanceProblem(row, *left, *right);
}
ROW_CHECK("scalesmultiple", "maths", MixedScalesProblem)

static std::string MeasuredAngleProblem(const CheckedRow& row) {
  const auto first = WholeNumber(row.a), second = WholeNumber(row.b);
  if (!first || !second) return "a and b must be two directions in whole degrees, such as 0 and 60";
  const int angle = std::abs(*first - *second);
  if (angle < 5 || angle > 355) return "the angle must be 5 to 355 degrees";
  const auto answers = WholeNumbers(row.c, '|');
  if (!answers || answers->empty()) return "the answers must be whole numbers without a degree sign";
  if (answers->front() != angle) return "the first answer must be the angle, " + std::to_string(angle);
  return FollowUpProblem(row);
}
ROW_CHECK("measureangle", "maths", MeasuredAngleProblem)

static std::string MeasuredLineProblem(const CheckedRow& row) {
  const double length = row.a.find_first_not_of("0123456789.") == row.a.npos ? AmountOf(row.a).value_or(0) : 0;
  if (length <= 0 || length > 10) return "the line can be up to 10 cm long";
  const int direction = WholeNumber(row.b).value_or(-1);
  if (direction < 0 || direction > 180) return "the direction must be 0 to 180, where 90 is level";
  if (row.d != "0" && row.d != "1" && row.d != "2")
    return "d must say whether the ruler is free (0), slides (1) or is already in place (2)";
  if (row.d == "1" && length < 3.5) return "the line is too short for the ruler to slide to its zero";
  const std::string right = row.c.substr(0, row.c.find('|'));
  const auto amount = AmountOf(right.substr(0, right.find(' ')));
  const double expected = right.ends_with(" mm") ? length * 10 : length;
  if (amount && (right.ends_with(" cm") || right.ends_with(" mm")) && std::abs(*amount - expected) > 0.5)
    return "the first answer is not the length of the line";
  return FollowUpProblem(row);
}
ROW_CHECK("measureruler", "maths", MeasuredLineProblem)

}  // namespace instruments
