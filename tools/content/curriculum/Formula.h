// Evaluates the formulas in the question files, which are in braces: {a+b}, {words(n)}, {clock(t)}.
// Numbers are exact fractions, so that 0.1 + 0.2 is 0.3.
#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

struct ExactNumber {
  long long top = 0, bottom = 1;

  ExactNumber(long long top = 0, long long bottom = 1);
  bool IsWhole() const { return bottom == 1; }
  bool operator==(const ExactNumber&) const = default;
  bool operator<(const ExactNumber& other) const { return top * other.bottom < other.top * bottom; }
};

using Value = std::variant<ExactNumber, std::string>;
using Names = std::map<std::string, Value>;

// Thrown if values don't make a good question, such as a third as a decimal. The caller then tries other values.
struct UnsuitableValues : std::runtime_error {
  using std::runtime_error::runtime_error;
};

enum class Commas { None, Thousands };

Value Evaluate(std::string_view formula, const Names& names);
ExactNumber EvaluateNumber(std::string_view formula, const Names& names);
long long EvaluateWholeNumber(std::string_view formula, const Names& names);  // throws UnsuitableValues for a fraction

// Replaces every {formula} in the text, and turns [1/2] into a stacked fraction. Leaves double braces as they are.
std::string Fill(std::string_view text, const Names& names, Commas commas);
