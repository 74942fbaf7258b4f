#include "concepts/scrolling/Fraction.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>
#include <cmath>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Numbers.h"

static int ImproperNumerator(int64_t whole, int64_t numerator, int64_t denominator) {
  return int(std::clamp<int64_t>(whole * denominator + (whole < 0 ? -numerator : numerator), -INT_MAX, INT_MAX));
}

Fraction::Fraction(int integer, int numerator, int denominator)
    : Integer(integer), Numerator(numerator), Denominator(std::max(denominator, 1)), isMixed(integer != 0) {}

Fraction::Fraction(std::string text) : Integer(-1), Numerator(-1), Denominator(-1) {
  using StringExtensions::ParseInt;
  if (text.starts_with(' ')) text.erase(0, 1);
  if (!text.contains(' ') && !text.contains('/')) {
    *this = RealToFraction(GetDecimalFromFraction(text));
    isMixed = false;
    return;
  }
  const auto words = Chars::Split(text, " "), parts = Chars::Split(words.back(), "/");
  if (words.size() > 2 || parts.size() != 2) return;
  Integer = 0;
  Denominator = std::max(1, ParseInt(parts[1]));
  Numerator = ImproperNumerator(words.size() == 2 ? ParseInt(words[0]) : 0, ParseInt(parts[0]), Denominator);
}

std::string Fraction::ToString() const {
  if (Numerator == 0 && (Integer != 0 || isMixed)) return std::to_string(Integer);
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
    if (Integer != 0) Numerator = std::abs(Numerator % Denominator);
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
  double part = double(fraction.Numerator) / fraction.Denominator;
  return fraction.Integer + (fraction.Integer < 0 ? -part : part);
}

Fraction Fraction::RealToFraction(double value, double accuracy) {
  constexpr double negligible = 1e-6;  // smaller remainders would take too long: the search needs 1 / remainder steps
  const Fraction error(-1, -1, 1);
  if (!(accuracy > 0 && accuracy < 1 && std::abs(value) < INT_MAX)) return error;
  const int sign = value < 0 ? -1 : 1, whole = int(std::abs(value));
  const double rest = std::abs(value) - whole, tolerance = std::abs(value) * accuracy;
  if (rest < std::max(tolerance, negligible)) return {0, sign * whole, 1};
  if (1 - rest < std::max(tolerance, negligible)) return {0, sign * (whole + 1), 1};

  int64_t lowTop = 0, lowBottom = 1, highTop = 1, highBottom = 1;
  while (lowBottom + highBottom < INT_MAX) {
    const int64_t top = lowTop + highTop, bottom = lowBottom + highBottom;
    if (bottom * (rest + tolerance) < top) highTop = top, highBottom = bottom;
    else if (top < (rest - tolerance) * bottom) lowTop = top, lowBottom = bottom;
    else return {0, sign * ImproperNumerator(whole, top, bottom), int(bottom)};
  }
  return error;
}
