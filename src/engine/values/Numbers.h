// Converts numbers to and from text for data. The decimal point is always ".", whatever the device's language.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Returns the number with as few digits as it needs to be read back exactly: 0.66, 12, 1e+20.
std::string ToShortestString(double value);
std::string ToShortestString(float value);

// Returns the double with the same shortest string, so 0.66f gives 0.66, not 0.6600000262.
double ToDoubleAsPrinted(float value);

// Accepts a sign and surrounding white space. Returns nullopt for anything else, and for numbers that are out of range.
std::optional<int64_t> ParseInt64(std::string_view text);

// Also accepts a decimal point and an exponent, and reads "5-" and "(5)" as negative.
std::optional<double> ParseDouble(std::string_view text);

// Strips white space and the sign from a number.
struct NumberText {
  explicit NumberText(std::string_view text);
  bool negative = false;
  std::string_view digits;
};
