#include "NumberWords.h"

#include <fmt/format.h>

#include <cstdlib>

#include "curriculum/Formula.h"

// Returns 1 to 12.
static long long HourOnClock(long long minutes) { return (minutes / 60 + 11) % 12 + 1; }

std::string NumberInWords(long long n) {
  static const char* const small[] = {"zero",     "one",     "two",     "three",     "four",     "five",    "six",
                                      "seven",    "eight",   "nine",    "ten",       "eleven",   "twelve",  "thirteen",
                                      "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
  static const char* const tens[] = {"",      "",      "twenty",  "thirty", "forty",
                                     "fifty", "sixty", "seventy", "eighty", "ninety"};
  if (n < 0 || n > 999'999) throw UnsuitableValues(fmt::format("{} can't be written in words", n));
  if (n < 20) return small[n];
  if (n < 100) return n % 10 ? fmt::format("{}-{}", tens[n / 10], small[n % 10]) : tens[n / 10];
  if (n < 1000) {
    std::string hundreds = NumberInWords(n / 100) + " hundred";
    return n % 100 ? hundreds + " and " + NumberInWords(n % 100) : hundreds;
  }
  const std::string thousands = NumberInWords(n / 1000) + " thousand";
  const long long rest = n % 1000;
  if (rest == 0) return thousands;
  return thousands + (rest < 100 ? " and " : ", ") + NumberInWords(rest);
}

std::string WithThousandsCommas(std::string digits) {
  for (int index = int(digits.size()) - 3; index > 0; index -= 3) digits.insert(index, ",");
  return digits;
}

std::string DecimalText(long long top, long long bottom, bool commas) {
  constexpr size_t maxDecimals = 3;
  std::string decimals;
  long long rest = std::llabs(top) % bottom;
  while (rest != 0) {
    if (decimals.size() == maxDecimals) throw UnsuitableValues("too many decimal places");
    rest *= 10;
    decimals += static_cast<char>('0' + rest / bottom);
    rest %= bottom;
  }

  std::string whole = std::to_string(std::llabs(top) / bottom);
  if (commas) whole = WithThousandsCommas(whole);
  return (top < 0 ? "−" : "") + whole + (decimals.empty() ? "" : "." + decimals);
}

std::string MoneyText(long long pence) {
  return pence < 100 ? fmt::format("{}p", pence) : fmt::format("£{}.{:02}", pence / 100, pence % 100);
}

std::string ClockText(long long minutes) { return fmt::format("{}:{:02}", HourOnClock(minutes), minutes % 60); }

std::string TimeInWords(long long minutes) {
  const long long hour = HourOnClock(minutes);
  const long long nextHour = hour % 12 + 1;
  const long long past = minutes % 60;
  if (past == 0) return fmt::format("{} o'clock", hour);
  if (past == 15) return fmt::format("quarter past {}", hour);
  if (past == 30) return fmt::format("half past {}", hour);
  if (past == 45) return fmt::format("quarter to {}", nextHour);
  return past < 30 ? fmt::format("{} past {}", past, hour) : fmt::format("{} to {}", 60 - past, nextHour);
}
