// Numbers as plain text for data: always with ".", whatever the device's language is.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The shortest digits that read back the same: 0.66, 12, 1e+20.
std::string ShortestText(double value);
std::string ShortestText(float value);

// The double that is written like this float: 0.66f gives 0.66.
double ShortestDouble(float value);

// White space around and a sign may be there. None for anything else, and out of range.
std::optional<int64_t> ParseWhole(std::string_view text);

// The same, with a point and an exponent; "5-" and "(5)" are negative too.
std::optional<double> ParseNumber(std::string_view text);

// Takes white space and the sign off a number.
struct NumberText {
  explicit NumberText(std::string_view text);
  bool negative = false;
  std::string_view digits;
};
