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
  for (double weight : weights) {
    const size_t count = totals.size();
    for (size_t i = 0; i < count; ++i) totals.push_back(totals[i] + weight);
  }
  totals.erase(totals.begin());
  return totals;
}

static bool CanBalance(const std::vector<double>& left, const std::vector<double>& right) {
  for (double leftTotal : Totals(left))
    for (double rightTotal : Totals(right))
      if (IsSameAmount(leftTotal, rightTotal)) return true;
  return false;
}

// Returns 0 if the text isn't a number with only digits and a decimal point.
static double PlainNumber(const std::string& text) {
  const bool isPlain = text.find_first_not_of("0123456789.") == text.npos;
  return isPlain ? AmountOf(text).value_or(0) : 0;
}

static std::string BalanceProblem(const CheckedRow& row, const std::vector<double>& left,
                                  const std::vector<double>& right) {
  if (!row.d.empty() && row.d != "garden" && row.d != "kitchen") return "the scene must be garden or kitchen";
  if (!CanBalance(left, right)) return "these weights can't balance the scales, with five a side at most";
  return FollowUpProblem(row);
}

// Returns as many weights as fit on a side, because the child can add some. Returns null if the field is wrong.
static Weights EqualWeights(const std::string& side) {
  const auto parts = Pieces(side, '|');
  if (parts.size() < 2 || parts.size() > 3) return {};
  const bool hasWrongPicture = parts.size() == 3 && !parts[2].starts_with('#');
  const double weight = PlainNumber(parts[0]);
  const int countAtFirst = WholeNumber(parts[1]).value_or(-1);
  if (hasWrongPicture || weight <= 0 || countAtFirst < 0 || countAtFirst > int(slots)) return {};
  return std::vector(slots, weight);
}

static std::string ScalesProblem(const CheckedRow& row) {
  const Weights left = EqualWeights(row.a);
  const Weights right = EqualWeights(row.b);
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
  const Weights left = DifferentWeights(row.a);
  const Weights right = DifferentWeights(row.b);
  if (!left || !right) return "write each side as up to five pictures and their whole weights, such as #cat,#dog|2,3";
  return BalanceProblem(row, *left, *right);
}
ROW_CHECK("scalesmultiple", "maths", MixedScalesProblem)

static std::string MeasuredAngleProblem(const CheckedRow& row) {
  const auto first = WholeNumber(row.a);
  const auto second = WholeNumber(row.b);
  if (!first || !second) return "a and b must be two directions in whole degrees, such as 0 and 60";
  const int angle = std::abs(*first - *second);
  if (angle < 5 || angle > 355) return "the angle must be 5 to 355 degrees";
  const auto answers = WholeNumbers(row.c, '|');
  if (!answers || answers->empty()) return "the answers must be whole numbers without a degree sign";
  if (answers->front() != angle) return "the first answer must be the angle, " + std::to_string(angle);
  return FollowUpProblem(row);
}
ROW_CHECK("measureangle", "maths", MeasuredAngleProblem)

// Only answers in cm or mm can be compared with the line. They can be rounded to whole units, or to half centimetres if
// the question says "half".
static bool IsWrongLength(const std::string& answer, double centimetres, const std::string& question) {
  const auto amount = AmountOf(answer.substr(0, answer.find(' ')));
  const bool isInMillimetres = answer.ends_with(" mm");
  const bool isInCentimetres = answer.ends_with(" cm");
  if (!amount || (!isInMillimetres && !isInCentimetres)) return false;
  const double expected = isInMillimetres ? centimetres * 10 : centimetres;

  const bool isExact = IsSameAmount(*amount, expected);
  const bool isRounded = IsSameAmount(*amount, std::round(expected));
  const bool canEndInHalf = isInCentimetres && question.contains("half");
  const bool isRoundedToHalf = canEndInHalf && IsSameAmount(*amount, std::round(expected * 2) / 2);
  return !isExact && !isRounded && !isRoundedToHalf;
}

static std::string MeasuredLineProblem(const CheckedRow& row) {
  const double length = PlainNumber(row.a);
  if (length <= 0 || length > 10) return "the line can be up to 10 cm long";
  const int direction = WholeNumber(row.b).value_or(-1);
  if (direction < 0 || direction > 180) return "the direction must be 0 to 180, where 90 is level";
  if (row.d != "0" && row.d != "1" && row.d != "2")
    return "d must say whether the ruler is free (0), slides (1) or is already in place (2)";
  if (row.d == "1" && length < 3.5) return "the line is too short for the ruler to slide to its zero";
  const std::string rightAnswer = row.c.substr(0, row.c.find('|'));
  if (IsWrongLength(rightAnswer, length, row.question)) return "the first answer is not the length of the line";
  return FollowUpProblem(row);
}
ROW_CHECK("measureruler", "maths", MeasuredLineProblem)

}  // namespace instruments
