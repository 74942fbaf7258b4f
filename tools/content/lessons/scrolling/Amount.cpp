#include "Amount.h"

#include <fmt/format.h>

#include <utility>

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/lessons/Lesson.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::scrolling {

Amount ReadAmount(const std::string& written) {
  static const Pattern extras(R"(^\+ ?|[\[\]]|,(?=[0-9]{3}))");
  static const Pattern decimal(R"(^([0-9]{1,10})(?:\.([0-9]{1,6}))?$)");
  const std::string text = extras.Replace(Chars::ReplaceAll(written, "−", "-"), "");
  const bool isNegative = text.starts_with('-');
  const int sign = isNegative ? -1 : 1;
  const std::string unsignedText = isNegative ? text.substr(1) : text;

  const auto fraction = ReadFraction(unsignedText);
  if (fraction && fraction->bottom > 0) {
    const int64_t top = int64_t(fraction->whole) * fraction->bottom + fraction->top;
    return {sign * top, fraction->bottom, /*isFraction=*/true, text};
  }

  const auto found = decimal.Find(unsignedText);
  if (!found) throw std::runtime_error(fmt::format("\"{}\" is not a number", written));
  const std::string whole = (*found)[1];
  const std::string decimals = (*found)[2];
  const int64_t bottom = std::stoll("1" + std::string(decimals.size(), '0'));
  return {sign * std::stoll(whole + decimals), bottom, /*isFraction=*/false, text};
}

int ReadWhole(const std::string& written) {
  const Amount amount = ReadAmount(written);
  const bool isWhole = amount.bottom == 1 && std::in_range<int>(amount.top);
  if (!isWhole) throw std::runtime_error(fmt::format("\"{}\" is not a whole number", written));
  return amount.top;
}

std::pair<std::string, std::string> ReadPair(const std::string& written, const std::string& between) {
  auto sides = SplitAt(written, between);
  if (sides.size() != 2 || sides[0].empty() || sides[1].empty())
    throw std::runtime_error(fmt::format("\"{}\" needs \"{}\" between two things", written, Chars::Trim(between)));
  return {sides[0], sides[1]};
}

std::vector<std::string> ReadList(const std::string& written) { return SplitAt(written, ", "); }

}  // namespace lessons::scrolling
