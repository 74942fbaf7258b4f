// Reads numbers as lessons write them: 7, -2, 1,000, 0.25, 3/4 or 1 3/4.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <vector>

namespace lessons::scrolling {

struct Amount {
  int64_t top = 0, bottom = 1;  // not reduced
  bool isFraction = false;
  std::string text;  // for records: without commas, brackets and plus

  double Value() const { return double(top) / bottom; }
};

// These throw if the text is anything else.
Amount ReadAmount(const std::string& written);
int ReadWhole(const std::string& written);
// Returns the two sides of a string such as "3 to 7".
std::pair<std::string, std::string> ReadPair(const std::string& written, const std::string& between);
// Splits a list such as "2, 4, 1,000". Only a comma followed by a space is a separator.
std::vector<std::string> ReadList(const std::string& written);

}  // namespace lessons::scrolling
