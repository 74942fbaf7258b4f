#include "NumberWords.h"

#include <fmt/format.h>

#include <cstdlib>

#include "curriculum/Formula.h"

std::string NumberInWords(long long n) {
  static const char* const small[] = {"zero",     "one",     "two",     "three",     "four",     "five",    "six",
                                      "seven",    "eight",   "nine",    "ten",       "eleven",   "twelve",  "thirteen",
                                      "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
  static const char* const tens[] = {"",      "",      "twenty",  "thirty", "forty",
                                     "fifty", "sixty", "seventy", "eighty", "ninety"};
  if (n < 20) return small[n];
  if (n < 100) return n % 10 ? fmt::format("{}-{}", tens[n / 10], small[n % 10]) : tens[n / 10];
  if (n < 1000) {
    std::string hundreds = NumberInWords(n / 100) + " hundred";
    return n % 100 ? hundreds + " and " + NumberInWords(n % 100) : hundreds;
  }
  std::string thousands = NumberInWords(n / 1000) + " thousand";
  if (n % 1000 == 0) return thousands;
  return thousands + (n % 1000 < 100 ? " and " : ", ") + NumberInWords(n % 1000);
}

std::string DecimalText(long long top, long long bottom, bool commas) {
  std::string places;
  long long whole = std::llabs(top) / bottom, rest = std::llabs(top) % bottom;
  while (rest != 0) {
    if (places.size() == 3) throw UnsuitableValues("too many decimal places");
    rest *= 10;
    places += static_cast<char>('0' + rest / bottom);
    rest %= bottom;
  }
  std::string digits = std::to_string(whole);
  if (commas) {
    for (int at = static_cast<int>(digits.size()) - 3; at > 0; at -= 3) digits.insert(at, ",");
  }
  return (top < 0 ? "−" : "") + digits + (places.empty() ? "" : "." + places);
}

std::string MoneyText(long long pence) {
  return pence < 100 ? fmt::format("{}p", pence) : fmt::format("£{}.{:02}", pence / 100, pence % 100);
}

std::string ClockText(long long minutes) { return fmt::format("{}:{:02}", (minutes / 60 + 11) % 12 + 1, minutes % 60); }

std::string TimeInWords(long long minutes) {
  long long hour = (minutes / 60 + 11) % 12 + 1, past = minutes % 60, next = hour % 12 + 1;
  if (past == 0) return fmt::format("{} o'clock", hour);
  if (past == 15) return fmt::format("quarter past {}", hour);
  if (past == 30) return fmt::format("half past {}", hour);
  if (past == 45) return fmt::format("quarter to {}", next);
  return past < 30 ? fmt::format("{} past {}", past, hour) : fmt::format("{} to {}", 60 - past, next);
}
