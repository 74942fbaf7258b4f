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
  const int64_t possibleNumbers = std::max<int64_t>(int64_t(max) - min, 0);
  if (possibleNumbers < listLength) Log::Error("Random number generation bounds smaller than requested list size.");
  const int64_t count = std::min<int64_t>(listLength, possibleNumbers);

  std::vector<int> numbers;
  std::unordered_set<int> drawn;
  while (int64_t(numbers.size()) < count) {
    const int number = Random::Whole(min, max);
    const bool isNew = drawn.insert(number).second;
    if (isNew) numbers.push_back(number);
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
  auto channelAt = [&](int index) {
    const std::string hexDigits = text.substr(index, 2);
    return float(std::strtoul(hexDigits.c_str(), nullptr, 16) + 1) / 256;  // FF gives exactly 1, and 00 almost 0
  };
  return {channelAt(0), channelAt(2), channelAt(4), 1};
}

// "Half is {{1/2}}" becomes "\nunitosemibold Half is \(\cfrac {1}{2}\)".
std::string ParseForFormulaText(const std::string& text) {
  static const Pattern marker(R"(\\latex)", Pattern::IgnoreCase);
  static const Pattern fraction(Constants::fractionRegex);
  std::string formula = marker.Replace(text, "");
  formula = fraction.Replace(formula, R"(\(\cfrac {$1}{$2}\))");
  formula = Chars::ReplaceAll(formula, "$", "\\$");
  formula = Chars::ReplaceAll(formula, "%", "\\%");
  return "\\nunitosemibold " + Chars::Trim(formula);
}

// "\nunitosemibold Half is \(\cfrac {1}{2}\)" becomes "Half is 1/2".
std::string ParseFromFormulaText(const std::string& text) {
  static const Pattern fraction(R"(\\\(\\cfrac \{(.*?)\}\{(.*?)\}\\\))");
  static const Pattern command(R"(\\[a-zA-Z]+ )");
  std::string plain = Chars::ReplaceAll(text, "\\$", "$");
  plain = Chars::ReplaceAll(plain, "\\%", "%");
  plain = fraction.Replace(plain, "$1/$2");
  return command.Replace(plain, "");
}

std::string ParseUTF8(const std::string& message) {
  static const Pattern controlsAndMarks(R"([\p{C}\p{M}])");
  return controlsAndMarks.Replace(message, "");
}

}  // namespace Util
