#include <algorithm>
#include <unordered_set>

#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"

namespace Util {

int64_t DateTimeToUnixTimestamp(DateTime time) {
  return std::chrono::duration_cast<std::chrono::seconds>(time.time_since_epoch()).count();
}

std::string GetDaySuffix(int day) {
  switch (day) {
    case 1:
    case 21:
    case 31: return "st";
    case 2:
    case 22: return "nd";
    case 3:
    case 23: return "rd";
    default: return "th";
  }
}

int GetRandomInt(int min, int max) { return Random::Whole(min, max); }

std::vector<int> GenerateUniqueRandomNumbers(int listLength, int min, int max) {
  int64_t possible = std::max<int64_t>(int64_t(max) - min, 0);
  if (possible < listLength) Log::Error("Random number generation bounds smaller than requested list size.");

  std::vector<int> numbers;
  std::unordered_set<int> drawn;
  while (int64_t(numbers.size()) < std::min<int64_t>(listLength, possible)) {
    int number = Random::Whole(min, max);
    if (drawn.insert(number).second) numbers.push_back(number);
  }
  return numbers;
}

std::string ReverseString(const std::string& text) {
  std::u32string codes = Chars::ToCodePoints(text);
  std::ranges::reverse(codes);
  return Chars::FromCodePoints(codes);
}

std::string CapitaliseString(const std::string& text) { return FirstToUpper(text); }

std::string LowerString(const std::string& text) {
  return Culture::Invariant().Lower(Chars::Part(text, 0, 1)) + Chars::Part(text, 1);
}

Color ColorFromHexValue(const std::string& text) {
  if (Chars::Length(text) != 6) return {1, 1, 1, 1};
  auto channel = [&](int place) { return float(std::strtoul(text.substr(place, 2).c_str(), nullptr, 16) + 1) / 256; };
  return {channel(0), channel(2), channel(4), 1};
}

std::string ParseForFormulaText(const std::string& text) {
  static const Pattern marker(R"(\\latex)", Pattern::IgnoreCase), fraction(Constants::fractionRegex);
  std::string formula = fraction.Replace(marker.Replace(text, ""), R"(\(\cfrac {$1}{$2}\))");
  formula = Chars::ReplaceAll(Chars::ReplaceAll(formula, "$", "\\$"), "%", "\\%");
  return "\\nunitosemibold " + Chars::Trim(formula);
}

std::string ParseFromFormulaText(const std::string& text) {
  static const Pattern fraction(R"(\\\(\\cfrac \{(.*?)\}\{(.*?)\}\\\))"), command(R"(\\[a-zA-Z]+ )");
  std::string plain = Chars::ReplaceAll(Chars::ReplaceAll(text, "\\$", "$"), "\\%", "%");
  return command.Replace(fraction.Replace(plain, "$1/$2"), "");
}

std::string ParseUTF8(const std::string& message) {
  static const Pattern controlsAndMarks(R"([\p{C}\p{M}])");
  return controlsAndMarks.Replace(message, "");
}

}  // namespace Util
