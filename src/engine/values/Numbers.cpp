#include "engine/values/Numbers.h"

#include <charconv>
#include <cmath>

namespace {

std::string_view TrimNumber(std::string_view text) {
  constexpr const char* blanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return "";
  const size_t last = text.find_last_not_of(blanks);
  return text.substr(first, last + 1 - first);
}

template <class T>
std::string ShortestDigits(T value) {
  // Writes numbers of everyday size without an exponent. By default, std::to_chars would turn 100000 into 1e+05.
  const bool hasEverydaySize = value == 0 || (std::abs(value) >= T(1e-5) && std::abs(value) < T(1e15));
  const auto format = hasEverydaySize ? std::chars_format::fixed : std::chars_format::scientific;
  char digits[64];
  const auto result = std::to_chars(digits, digits + 64, value, format);
  return {digits, result.ptr};
}

}  // namespace

std::string ToShortestString(double value) { return ShortestDigits(value); }
std::string ToShortestString(float value) { return ShortestDigits(value); }

double ToDoubleAsPrinted(float value) {
  if (!std::isfinite(value)) return value;
  char digits[32];
  const char* end = std::to_chars(digits, digits + 32, value).ptr;
  double result = value;
  std::from_chars(digits, end, result);
  return result;
}

// Reads "-5", "5-" and "(5)" as negative.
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
  // std::from_chars doesn't take a plus sign. But "+-5" must stay invalid.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  int64_t value = 0;
  const char* textEnd = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), textEnd, value);
  const bool isWholeNumber = !text.empty() && error == std::errc() && end == textEnd;
  if (!isWholeNumber) return {};
  return value;
}

std::optional<double> ParseDouble(std::string_view text) {
  const NumberText number(text);
  const std::string_view digits = number.digits;
  const bool hasOtherCharacters = digits.find_first_not_of("0123456789.eE+-") != digits.npos;  // as in "inf" or "nan"
  const bool hasSecondSign = digits.starts_with('-');
  if (digits.empty() || hasOtherCharacters || hasSecondSign) return {};

  double value = 0;
  const char* digitsEnd = digits.data() + digits.size();
  const auto [end, error] = std::from_chars(digits.data(), digitsEnd, value);
  if (error != std::errc() || end != digitsEnd) return {};
  return number.negative ? -value : value;
}
