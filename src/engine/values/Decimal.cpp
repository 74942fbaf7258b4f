#include "engine/values/Decimal.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

#include "engine/values/Numbers.h"

// Large enough for a division, which first multiplies a number by up to 10^57.
// Local variables of this type can't be const, because clang 19 crashes on them.
using DecimalWide = unsigned _BitInt(320);

namespace {

constexpr int decimalMaxPlaces = 28;
constexpr DecimalWide decimalLimit = DecimalWide(1) << 96;
constexpr int decimalMaxParsedDigits = 60;

DecimalWide PowerOfTen(int exponent) {
  DecimalWide power = 1;
  while (exponent-- > 0) power *= 10;
  return power;
}

// Rounds halves to the even neighbour.
DecimalWide DivideToEven(DecimalWide value, DecimalWide divisor) {
  DecimalWide quotient = value / divisor;
  DecimalWide twiceRemainder = (value - quotient * divisor) * 2;
  const bool isHalf = twiceRemainder == divisor;
  const bool roundsUp = twiceRemainder > divisor || (isHalf && quotient % 2 == 1);
  return roundsUp ? quotient + 1 : quotient;
}

}  // namespace

// An unpacked decimal, with room for intermediate results.
struct DecimalParts {
  DecimalWide number = 0;
  int places = 0;
  bool negative = false;

  static DecimalParts Of(const Decimal& value) {
    return {(DecimalWide(value.high) << 64) | value.low, value.places, value.negative};
  }

  // Rounds to as many decimal places as fit, in a single step, because rounding twice can give a wrong digit. Returns
  // nullopt if the number is still too large.
  std::optional<Decimal> Fit() const {
    const int excessPlaces = std::max(0, places - decimalMaxPlaces);
    for (int droppedPlaces = excessPlaces; droppedPlaces <= places; ++droppedPlaces) {
      DecimalWide rounded = droppedPlaces > 0 ? DivideToEven(number, PowerOfTen(droppedPlaces)) : number;
      if (rounded < decimalLimit) return Pack(rounded, places - droppedPlaces, negative);
    }
    return {};
  }
  // Like Fit, but throws if the number is too large.
  Decimal Result() const {
    if (auto result = Fit()) return *result;
    throw std::range_error("A decimal number is too large");
  }

  // Removes trailing zeros, but keeps at least this many decimal places.
  DecimalParts WithoutTrailingZeros(int minPlaces) const {
    // Most numbers fit into 128 bits, where a division is thirty times faster.
    const bool fits128Bits = number >> 128 == 0;
    if (fits128Bits) return WithoutTrailingZeros((unsigned __int128)(number), minPlaces);
    return WithoutTrailingZeros(number, minPlaces);
  }

 private:
  template <class Digits>
  DecimalParts WithoutTrailingZeros(Digits digits, int minPlaces) const {
    int remainingPlaces = places;
    for (; remainingPlaces > minPlaces && digits % 10 == 0; --remainingPlaces) digits /= 10;
    return {digits, remainingPlaces, negative};
  }

  static Decimal Pack(DecimalWide number, int places, bool negative) {
    Decimal value;
    value.low = uint64_t(number);
    value.high = uint32_t(number >> 64);
    value.places = uint8_t(places);
    value.negative = negative && number != 0;
    return value;
  }
};

namespace {

bool IsAllDigits(std::string_view text) { return text.find_first_not_of("0123456789") == text.npos; }

// Reads digits with an optional decimal point. Ignores further decimal places once the number is long enough.
std::optional<DecimalParts> ParseDecimalDigits(std::string_view text) {
  const size_t point = std::min(text.find_first_of(".,"), text.size());
  const std::string_view whole = text.substr(0, point);
  const std::string_view decimals = text.substr(std::min(point + 1, text.size()));
  const bool hasDigits = !whole.empty() || !decimals.empty();
  if (!hasDigits || !IsAllDigits(whole) || !IsAllDigits(decimals)) return {};

  DecimalWide longEnough = PowerOfTen(decimalMaxParsedDigits);
  DecimalParts parts;
  for (char digit : whole) {
    if (parts.number >= longEnough) return {};  // far too large
    parts.number = parts.number * 10 + unsigned(digit - '0');
  }
  for (char digit : decimals) {
    if (parts.number >= longEnough) break;
    parts.number = parts.number * 10 + unsigned(digit - '0');
    ++parts.places;
  }
  return parts;
}

// Removes the exponent from the end of the digits, and returns it. Returns 0 if there is none, and nullopt if it isn't
// valid or far too large.
std::optional<int> TakeExponent(std::string_view& digits) {
  const size_t marker = digits.find_first_of("eE");
  if (marker == digits.npos) return 0;

  const std::optional<int64_t> exponent = ParseInt64(digits.substr(marker + 1));
  if (!exponent || std::abs(*exponent) > decimalMaxParsedDigits) return {};
  digits = digits.substr(0, marker);
  return int(*exponent);
}

std::optional<DecimalParts> ParseDecimalParts(std::string_view text) {
  const NumberText number(text);
  std::string_view digits = number.digits;
  const std::optional<int> exponent = TakeExponent(digits);
  if (!exponent) return {};
  std::optional<DecimalParts> parts = ParseDecimalDigits(digits);
  if (!parts) return {};

  parts->negative = number.negative;
  parts->places -= *exponent;
  if (parts->places < 0) {
    if (parts->number >= decimalLimit) return {};  // the multiplication could overflow
    parts->number *= PowerOfTen(-parts->places);
    parts->places = 0;
  }
  return parts;
}

// Prints the number to round it, because a calculation with doubles would add rounding errors of its own.
Decimal RoundToDigits(double value, int digits) {
  const std::string rounded = fmt::format("{:.{}e}", value, digits - 1);  // such as "1.250000e+02"
  const auto parts = ParseDecimalParts(rounded);
  if (parts) return parts->WithoutTrailingZeros(/*minPlaces=*/0).Result();

  const bool isAlmostZero = std::abs(value) < 1;  // its exponent is too small to be parsed
  if (isAlmostZero) return {};
  throw std::range_error("This value can't be stored as a decimal number");
}

}  // namespace

Decimal::Decimal(double value) : Decimal(RoundToDigits(value, 15)) {}
Decimal::Decimal(float value) : Decimal(RoundToDigits(value, 7)) {}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
  auto parts = ParseDecimalParts(text);
  return parts ? parts->Fit() : std::nullopt;
}

std::string Decimal::ToString() const {
  auto number = (unsigned __int128)(high) << 64 | low;
  // Starts with enough zeros for a digit before the point: 5 with two places is "005", and then "0.05".
  std::string text = fmt::format("{:0>{}}", fmt::to_string(number), places + 1);
  if (places) text.insert(text.size() - places, ".");
  return negative ? "-" + text : text;
}

double Decimal::ToDouble() const { return ParseDouble(ToString()).value_or(0); }

int64_t Decimal::ToInt64() const {
  DecimalParts parts = DecimalParts::Of(*this);
  DecimalWide whole = parts.number / PowerOfTen(places);
  if (whole > DecimalWide(INT64_MAX))
    throw std::range_error("A decimal number is too large to be converted to an integer");
  return negative ? -int64_t(whole) : int64_t(whole);
}

Decimal Decimal::Round(int wantedPlaces) const {
  if (wantedPlaces >= places) return *this;
  DecimalParts parts = DecimalParts::Of(*this);
  parts.places = std::max(0, wantedPlaces);
  parts.number = DivideToEven(parts.number, PowerOfTen(places - parts.places));
  return parts.Result();
}

Decimal Decimal::Floor() const {
  const DecimalParts parts = DecimalParts::Of(*this);
  DecimalWide one = PowerOfTen(places);
  DecimalWide whole = parts.number / one;
  const bool hasFraction = whole * one != parts.number;
  if (negative && hasFraction) whole += 1;
  return DecimalParts{whole, 0, negative}.Result();
}

Decimal Decimal::Abs() const { return negative ? -*this : *this; }

Decimal Decimal::operator-() const {
  Decimal result = *this;
  result.negative = !negative && (low || high);
  return result;
}

Decimal operator+(const Decimal& a, const Decimal& b) {
  DecimalParts x = DecimalParts::Of(a);
  DecimalParts y = DecimalParts::Of(b);
  const int places = std::max(x.places, y.places);
  x.number *= PowerOfTen(places - x.places);
  y.number *= PowerOfTen(places - y.places);
  if (x.negative == y.negative) return DecimalParts{x.number + y.number, places, x.negative}.Result();

  if (x.number < y.number) std::swap(x, y);  // the larger number decides the sign
  return DecimalParts{x.number - y.number, places, x.negative}.Result();
}

Decimal operator*(const Decimal& a, const Decimal& b) {
  const DecimalParts x = DecimalParts::Of(a);
  const DecimalParts y = DecimalParts::Of(b);
  return DecimalParts{x.number * y.number, x.places + y.places, x.negative != y.negative}.Result();
}

Decimal operator/(const Decimal& a, const Decimal& b) {
  const DecimalParts x = DecimalParts::Of(a);
  const DecimalParts y = DecimalParts::Of(b);
  if (y.number == 0) throw std::range_error("A decimal number was divided by zero");

  // Compute two extra digits to round the result correctly. The last one is 1 if there is a remainder, so that just
  // over a half isn't taken for exactly a half.
  constexpr int quotientPlaces = decimalMaxPlaces + 1;
  const int placesToAdd = quotientPlaces - (x.places - y.places);  // a plain division leaves x.places - y.places
  DecimalWide numerator = x.number * PowerOfTen(placesToAdd);
  DecimalWide quotient = numerator / y.number;
  const bool hasRemainder = quotient * y.number != numerator;
  DecimalWide digits = quotient * 10 + (hasRemainder ? 1 : 0);
  const Decimal rounded = DecimalParts{digits, quotientPlaces + 1, x.negative != y.negative}.Result();

  const int minPlaces = std::max(0, x.places - y.places);
  return DecimalParts::Of(rounded).WithoutTrailingZeros(minPlaces).Result();
}

std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) {
  if (a.negative != b.negative) return a.negative ? std::weak_ordering::less : std::weak_ordering::greater;
  const DecimalParts x = DecimalParts::Of(a);
  const DecimalParts y = DecimalParts::Of(b);
  DecimalWide left = x.number * PowerOfTen(std::max(0, y.places - x.places));
  DecimalWide right = y.number * PowerOfTen(std::max(0, x.places - y.places));
  if (a.negative) std::swap(left, right);
  if (left == right) return std::weak_ordering::equivalent;
  return left < right ? std::weak_ordering::less : std::weak_ordering::greater;
}
