#include "engine/values/Decimal.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/values/Numbers.h"

// Large enough for a division, which first multiplies a number by up to 10^57.
using DecimalWide = unsigned _BitInt(320);

namespace {

constexpr int decimalMaxPlaces = 28;
constexpr DecimalWide decimalLimit = DecimalWide(1) << 96;

DecimalWide PowerOfTen(int exponent) {
  DecimalWide power = 1;
  while (exponent-- > 0) power *= 10;
  return power;
}

DecimalWide DivideToEven(DecimalWide value, DecimalWide divisor) {
  DecimalWide quotient = value / divisor, twice = (value - quotient * divisor) * 2;
  return quotient + (twice > divisor || (twice == divisor && quotient % 2 == 1) ? 1 : 0);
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
    for (int drop = std::max(0, places - decimalMaxPlaces); drop <= places; ++drop) {
      DecimalWide fitting = drop ? DivideToEven(number, PowerOfTen(drop)) : number;
      if (fitting < decimalLimit) return Pack(fitting, places - drop, negative);
    }
    return {};
  }
  Decimal Result() const {
    if (auto result = Fit()) return *result;
    throw std::range_error("A decimal number is too large");
  }

  DecimalParts WithoutZerosBelow(int least) const {
    DecimalParts parts = *this;
    auto strip = [&](auto rest) {
      for (; parts.places > least && rest % 10 == 0; --parts.places) rest /= 10;
      return rest;
    };
    // Most numbers fit into 128 bits, where a division is thirty times faster.
    parts.number = number >> 128 ? strip(number) : DecimalWide(strip((unsigned __int128)(number)));
    return parts;
  }

 private:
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

std::optional<DecimalParts> ParseDecimalParts(std::string_view text) {
  constexpr int maxDigits = 60;
  NumberText number(text);
  std::string_view digits = number.digits;
  DecimalParts parts{.negative = number.negative};
  int exponent = 0;
  if (size_t e = digits.find_first_of("eE"); e != digits.npos) {
    auto power = ParseInt64(digits.substr(e + 1));
    if (!power || std::abs(*power) > maxDigits) return {};
    exponent = int(*power);
    digits = digits.substr(0, e);
  }
  bool any = false, point = false;
  for (char c : digits) {
    if ((c == '.' || c == ',') && !point) {
      point = true;
    } else if (c >= '0' && c <= '9') {
      any = true;
      if (parts.number >= PowerOfTen(maxDigits)) {
        if (!point) return {};
        continue;
      }
      parts.number = parts.number * 10 + unsigned(c - '0');
      parts.places += point;
    } else {
      return {};
    }
  }
  if (!any) return {};
  parts.places -= exponent;
  if (parts.places < 0) {
    if (parts.number >= decimalLimit) return {};
    parts.number *= PowerOfTen(-parts.places);
    parts.places = 0;
  }
  return parts;
}

Decimal DecimalFromDigits(double value, int digits) {
  auto parts = ParseDecimalParts(fmt::format("{:.{}e}", value, digits - 1));
  if (!parts && std::abs(value) < 1) return {};
  if (!parts) throw std::range_error("This value can't be stored as a decimal number");
  return parts->WithoutZerosBelow(0).Result();
}

}  // namespace

Decimal::Decimal(double value) : Decimal(DecimalFromDigits(value, 15)) {}
Decimal::Decimal(float value) : Decimal(DecimalFromDigits(value, 7)) {}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
  auto parts = ParseDecimalParts(text);
  return parts ? parts->Fit() : std::nullopt;
}

std::string Decimal::ToString() const {
  auto number = (unsigned __int128)(high) << 64 | low;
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

Decimal Decimal::Round(int to) const {
  if (to >= places) return *this;
  DecimalParts parts = DecimalParts::Of(*this);
  parts.number = DivideToEven(parts.number, PowerOfTen(places - std::max(0, to)));
  parts.places = std::max(0, to);
  return parts.Result();
}

Decimal Decimal::Floor() const {
  DecimalParts parts = DecimalParts::Of(*this);
  DecimalWide unit = PowerOfTen(places), whole = parts.number / unit;
  bool rest = whole * unit != parts.number;
  return DecimalParts{whole + (negative && rest ? 1 : 0), 0, negative}.Result();
}

Decimal Decimal::Abs() const { return negative ? -*this : *this; }

Decimal Decimal::operator-() const {
  Decimal result = *this;
  result.negative = !negative && (low || high);
  return result;
}

Decimal operator+(const Decimal& a, const Decimal& b) {
  DecimalParts x = DecimalParts::Of(a), y = DecimalParts::Of(b);
  int places = std::max(x.places, y.places);
  x.number *= PowerOfTen(places - x.places);
  y.number *= PowerOfTen(places - y.places);
  if (x.negative == y.negative) return DecimalParts{x.number + y.number, places, x.negative}.Result();
  if (x.number < y.number) std::swap(x, y);
  return DecimalParts{x.number - y.number, places, x.negative}.Result();
}

Decimal operator*(const Decimal& a, const Decimal& b) {
  DecimalParts x = DecimalParts::Of(a), y = DecimalParts::Of(b);
  return DecimalParts{x.number * y.number, x.places + y.places, x.negative != y.negative}.Result();
}

Decimal operator/(const Decimal& a, const Decimal& b) {
  DecimalParts x = DecimalParts::Of(a), y = DecimalParts::Of(b);
  if (y.number == 0) throw std::range_error("A decimal number was divided by zero");
  // Compute two extra digits to round the result correctly. The last one is 1 if there is a remainder, so that just
  // over a half isn't taken for exactly a half.
  DecimalWide numerator = x.number * PowerOfTen(decimalMaxPlaces + 1 - x.places + y.places);
  DecimalWide quotient = numerator / y.number;
  bool rest = quotient * y.number != numerator;
  DecimalParts result{quotient * 10 + (rest ? 1 : 0), decimalMaxPlaces + 2, x.negative != y.negative};
  return DecimalParts::Of(result.Result()).WithoutZerosBelow(std::max(0, x.places - y.places)).Result();
}

std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) {
  if (a.negative != b.negative) return a.negative ? std::weak_ordering::less : std::weak_ordering::greater;
  DecimalParts x = DecimalParts::Of(a), y = DecimalParts::Of(b);
  DecimalWide left = x.number * PowerOfTen(std::max(0, y.places - x.places));
  DecimalWide right = y.number * PowerOfTen(std::max(0, x.places - y.places));
  if (a.negative) std::swap(left, right);
  return left < right   ? std::weak_ordering::less
         : left > right ? std::weak_ordering::greater
                        : std::weak_ordering::equivalent;
}
