// Exact decimal numbers for ages and scores: a 96-bit integer with up to 28 decimal places. Trailing zeros are kept:
// 7.50 stays 7.50, though it equals 7.5. Results with too many digits are rounded, and halves always go to the even
// neighbour. Throws a std::range_error if a result is too large, or when dividing by zero.
#pragma once

#include <fmt/core.h>

#include <algorithm>
#include <compare>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral T>
  constexpr Decimal(T value) : low(value < 0 ? 0 - uint64_t(value) : uint64_t(value)), negative(value < 0) {}
  explicit Decimal(double value);  // rounded to 15 digits, so that 0.1 + 0.2 gives 0.3
  explicit Decimal(float value);   // rounded to 7 digits

  // Accepts either "." or "," as the decimal point, white space, a sign and an exponent, and reads "5-" and "(5)" as
  // negative. Returns nullopt for anything else.
  static std::optional<Decimal> Parse(std::string_view text);
  static Decimal Parse(std::string_view text, Decimal fallback) { return Parse(text).value_or(fallback); }

  std::string ToString() const;
  double ToDouble() const;
  int64_t ToInt64() const;  // drops the decimal places

  Decimal Round(int wantedPlaces = 0) const;
  Decimal Floor() const;
  Decimal Abs() const;
  int Places() const { return places; }

  Decimal operator-() const;
  friend Decimal operator+(const Decimal& a, const Decimal& b);
  friend Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
  friend Decimal operator*(const Decimal& a, const Decimal& b);
  friend Decimal operator/(const Decimal& a, const Decimal& b);
  Decimal& operator+=(const Decimal& o) { return *this = *this + o; }
  Decimal& operator*=(const Decimal& o) { return *this = *this * o; }

  friend std::weak_ordering operator<=>(const Decimal& a, const Decimal& b);
  friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

 private:
  friend struct DecimalParts;

  uint64_t low = 0;
  uint32_t high = 0;
  uint8_t places = 0;
  bool negative = false;
};

template <>
struct fmt::formatter<Decimal> {
  constexpr auto parse(format_parse_context& context) { return context.begin(); }
  template <class Context>
  auto format(const Decimal& value, Context& context) const {
    std::string text = value.ToString();
    return std::copy(text.begin(), text.end(), context.out());
  }
};
