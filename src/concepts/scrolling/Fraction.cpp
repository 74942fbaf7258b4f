#include "concepts/scrolling/Fraction.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>
#include <cmath>
#include <optional>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Numbers.h"

static int ImproperNumerator(int64_t whole, int64_t numerator, int64_t denominator) {
  const int64_t signedNumerator = whole < 0 ? -numerator : numerator;  // the sign of the whole part applies to both
  return int(std::clamp<int64_t>(whole * denominator + signedNumerator, -INT_MAX, INT_MAX));
}

Fraction::Fraction(int integer, int numerator, int denominator)
    : Integer(integer), Numerator(numerator), Denominator(std::max(denominator, 1)), isMixed(integer != 0) {}

Fraction::Fraction(std::string text) : Integer(-1), Numerator(-1), Denominator(-1), isError(true) {
  using StringExtensions::ParseInt;
  if (text.starts_with(' ')) text.erase(0, 1);
  const bool isPlainNumber = !text.contains(' ') && !text.contains('/');
  if (isPlainNumber) {  // "0.25" becomes 1/4
    *this = RealToFraction(GetDecimalFromFraction(text));
    isMixed = false;
    return;
  }

  const std::vector<std::string> words = Chars::Split(text, " ");  // "1 3/4" has two, "3/4" has one
  const std::vector<std::string> parts = Chars::Split(words.back(), "/");
  const bool isValid = words.size() <= 2 && parts.size() == 2;
  if (!isValid) return;

  const int whole = words.size() == 2 ? ParseInt(words[0]) : 0;
  isError = false;
  Integer = 0;
  Denominator = std::max(1, ParseInt(parts[1]));
  Numerator = ImproperNumerator(whole, ParseInt(parts[0]), Denominator);
}

// Returns "2", "1 3/4" or "3/4". A mixed number is "0" if both of its parts are 0.
std::string Fraction::ToString() const {
  const bool isWholeNumber = Numerator == 0 && (Integer != 0 || isMixed);  // an improper fraction stays "0/4"
  if (isWholeNumber) return std::to_string(Integer);
  if (Integer != 0) return fmt::format("{} {}/{}", Integer, Numerator, Denominator);
  return fmt::format("{}/{}", Numerator, Denominator);
}

std::string Fraction::ToImproper() {
  Numerator = ImproperNumerator(Integer, Numerator, Denominator);
  Integer = 0;
  isMixed = false;
  return ToString();
}

std::string Fraction::ToMixed() {
  if (!isMixed) {
    Integer = Numerator / Denominator;
    if (Integer != 0) Numerator = std::abs(Numerator % Denominator);  // the whole part now has the sign
  }
  isMixed = true;
  return ToString();
}

double Fraction::GetDecimalFromFraction(const std::string& text) {
  if (text.contains('/')) return GetDecimalFromFraction(Fraction(Chars::Trim(text)));
  std::string digits = text;
  std::erase_if(digits, [](char letter) { return letter == '+' || letter == ' ' || letter == ','; });
  return ParseDouble(digits).value_or(0);
}

double Fraction::GetDecimalFromFraction(const Fraction& fraction) {
  const double properPart = double(fraction.Numerator) / fraction.Denominator;
  return fraction.Integer + (fraction.Integer < 0 ? -properPart : properPart);
}

struct ProperFraction {
  int64_t numerator = 0, denominator = 1;
};

// Returns the simplest fraction within `tolerance` of a value between 0 and 1, or nothing if there is none.
static std::optional<ProperFraction> SimplestFractionNear(double value, double tolerance) {
  // The value is between a low and a high fraction. Adding up their numerators and their denominators gives the
  // simplest fraction between the two. Until that's close enough, it replaces one of them.
  ProperFraction low{0, 1}, high{1, 1};
  while (low.denominator + high.denominator < INT_MAX) {
    const ProperFraction between{low.numerator + high.numerator, low.denominator + high.denominator};
    const bool isTooHigh = between.denominator * (value + tolerance) < between.numerator;
    const bool isTooLow = between.numerator < (value - tolerance) * between.denominator;
    if (isTooHigh) high = between;
    else if (isTooLow) low = between;
    else return between;
  }
  return {};
}

Fraction Fraction::RealToFraction(double value, double accuracy) {
  constexpr double negligible = 1e-6;  // smaller remainders would take too long: the search needs 1 / remainder steps
  Fraction error(-1, -1, 1);
  error.isError = true;
  const bool isPossible = accuracy > 0 && accuracy < 1 && std::abs(value) < INT_MAX;
  if (!isPossible) return error;

  const int sign = value < 0 ? -1 : 1;
  const int whole = int(std::abs(value));
  const double remainder = std::abs(value) - whole;
  const double tolerance = std::abs(value) * accuracy;
  const double minRemainder = std::max(tolerance, negligible);
  if (remainder < minRemainder) return {0, sign * whole, 1};
  if (1 - remainder < minRemainder) return {0, sign * (whole + 1), 1};

  const std::optional<ProperFraction> found = SimplestFractionNear(remainder, tolerance);
  if (!found) return error;
  return {0, sign * ImproperNumerator(whole, found->numerator, found->denominator), int(found->denominator)};
}
