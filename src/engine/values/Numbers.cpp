#include "engine/values/Numbers.h"

#include <charconv>
#include <cmath>

namespace {

std::string_view TrimNumber(std::string_view text) {
  constexpr const char* blanks = " \t\r\n\v\f";
  size_t first = text.find_first_not_of(blanks);
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

template <class T>
std::string ShortestDigits(T value) {
  // Writes numbers of everyday size without an exponent. By default, std::to_chars would turn 100000 into 1e+05.
  bool plain = value == 0 || (std::abs(value) >= T(1e-5) && std::abs(value) < T(1e15));
  char digits[64];
  auto format = plain ? std::chars_format::fixed : std::chars_format::scientific;
  auto end = std::to_chars(digits, digits + 64, value, format);
  return {digits, end.ptr};
}

}  // namespace

std::string ToShortestString(double value) { return ShortestDigits(value); }
std::string ToShortestString(float value) { return ShortestDigits(value); }

double ToDoubleAsPrinted(float value) {
  if (!std::isfinite(value)) return value;
  char digits[32];
  double result = value;
  std::from_chars(digits, std::to_chars(digits, digits + 32, value).ptr, result);
  return result;
}

NumberText::NumberText(std::string_view text) : digits(TrimNumber(text)) {
  if (digits.starts_with('(') && digits.ends_with(')')) {
    negative = true;
    digits = TrimNumber(digits.substr(1, digits.size() - 2));
  } else if (digits.starts_with('-') || digits.starts_with('+')) {
    negative = digits.front() == '-';
    digits.remove_prefix(1);
  } else if (digits.ends_with('-') || digits.ends_with('+')) {
    negative = digits.back() == '-';
    digits.remove_suffix(1);
  }
}

std::optional<int64_t> ParseInt64(std::string_view text) {
  text = TrimNumber(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  int64_t value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

std::optional<double> ParseDouble(std::string_view text) {
  NumberText number(text);
  std::string_view digits = number.digits;
  // Also rejects "inf", "nan" and a second sign.
  if (digits.empty() || digits.find_first_not_of("0123456789.eE+-") != digits.npos || digits[0] == '-') return {};
  double value = 0;
  auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
  if (error != std::errc() || end != digits.data() + digits.size()) return {};
  return number.negative ? -value : value;
}
