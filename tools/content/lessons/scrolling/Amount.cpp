#include "Amount.h"

#include <fmt/format.h>

#include <utility>

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/lessons/Lesson.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::scrolling {

Amount ReadAmount(const std::string& written) {
  static const Pattern extras(R"(^\+ ?|[\[\]]|,(?=[0-9]{3}))"), decimal(R"(^([0-9]{1,10})(?:\.([0-9]{1,6}))?$)");
  std::string text = extras.Replace(Chars::ReplaceAll(written, "−", "-"), "");
  int sign = text.starts_with('-') ? -1 : 1;
  std::string bare = text.substr(sign < 0 ? 1 : 0);
  if (auto fraction = ReadFraction(bare); fraction && fraction->bottom > 0)
    return {sign * (int64_t(fraction->whole) * fraction->bottom + fraction->top), fraction->bottom, true, text};
  auto found = decimal.Find(bare);
  if (!found) throw std::runtime_error(fmt::format("\"{}\" is not a number", written));
  int64_t bottom = std::stoll("1" + std::string((*found)[2].size(), '0'));
  return {sign * std::stoll((*found)[1] + (*found)[2]), bottom, false, text};
}

int ReadWhole(const std::string& written) {
  Amount amount = ReadAmount(written);
  if (amount.bottom != 1 || !std::in_range<int>(amount.top))
    throw std::runtime_error(fmt::format("\"{}\" is not a whole number", written));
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
