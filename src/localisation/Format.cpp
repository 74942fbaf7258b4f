#include "localisation/Format.h"

#include <algorithm>

#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

namespace {

bool IsFormatLetter(char c) { return c >= 'a' && c <= 'z'; }
bool IsFormatDigit(char c) { return c >= '1' && c <= '9'; }

struct FoundMarker {
  size_t length = 0;  // 0 if there is no marker
  size_t number = 0;  // 0 if it isn't numbered
};

// Finds %s, %s1, %1s or %1 at the start of the text, which is always a percent sign.
FoundMarker FindMarkerAtStart(std::string_view text) {
  auto characterAt = [&](size_t index) { return index < text.size() ? text[index] : '\0'; };
  const char first = characterAt(1);
  const char second = characterAt(2);
  if (IsFormatDigit(first)) {  // %1s or %1
    const bool hasLetter = second == 's' || second == 'd';
    return {.length = hasLetter ? size_t(3) : size_t(2), .number = size_t(first - '0')};
  }
  if (!IsFormatLetter(first)) return {};
  if (!IsFormatDigit(second)) return {.length = 2};      // %s
  return {.length = 3, .number = size_t(second - '0')};  // %s1
}

}  // namespace

std::string Format(std::string_view text, std::initializer_list<FormatMarker> values) {
  std::string result;
  while (!text.empty()) {
    const FormatMarker* longest = nullptr;  // use the longest marker that matches, because %s1 also starts with %s
    for (const FormatMarker& candidate : values) {
      if (!text.starts_with(candidate.marker)) continue;
      if (!longest || candidate.marker.size() > longest->marker.size()) longest = &candidate;
    }
    if (longest) {
      result += longest->value.text;
      text.remove_prefix(longest->marker.size());
    } else {
      result += text[0];
      text.remove_prefix(1);
    }
  }
  return result;
}

std::string FormatInOrder(std::string_view text, std::span<const FormatValue> values) {
  std::string result;
  size_t nextNumber = 1;
  for (size_t start = text.find('%'); start != text.npos; start = text.find('%')) {
    result += text.substr(0, start);
    text.remove_prefix(start);
    const FoundMarker marker = FindMarkerAtStart(text);
    const bool isMarker = marker.length > 0;
    if (isMarker) {
      const size_t number = marker.number > 0 ? marker.number : nextNumber++;
      const size_t lastNumber = values.size();  // its value is repeated, so that a single value replaces all markers
      result += values[std::min(number, lastNumber) - 1].text;
      text.remove_prefix(marker.length);
    } else {
      result += text[0];
      text.remove_prefix(1);
    }
  }
  return result += text;
}

// Without a name, "Amazing, %s!" becomes "Amazing!", and "%s, well done!" becomes "Well done!".
std::string FormatWithName(std::string_view text, const std::string& name) {
  static const Pattern commaAtEnd("[ ,，、]+$");
  static const Pattern commaAtStart("^[ ,，、]+");
  constexpr std::string_view marker = "%s";
  const size_t start = text.find(marker);
  if (!name.empty() || start == text.npos) return Format(text, name);

  const std::string before = commaAtEnd.Replace(text.substr(0, start), "");
  const std::string after(text.substr(start + marker.size()));
  const bool beginsSentence = before.empty() || before.ends_with("¡") || before.ends_with("¿");
  if (!beginsSentence) return before + after;
  return before + FirstToUpper(commaAtStart.Replace(after, ""));
}

std::string NumberExtensions::ToOrdinal(int number) {
  const std::string digits = std::to_string(number);
  if (number < 0) return digits;
  const bool isTeen = number / 10 % 10 == 1;  // 11th, 12th, 13th
  if (isTeen) return digits + Terms::messageAdventDateSuffixTH();
  switch (number % 10) {
    case 1: return digits + Terms::messageAdventDateSuffixST();
    case 2: return digits + Terms::messageAdventDateSuffixND();
    case 3: return digits + Terms::messageAdventDateSuffixRD();
    default: return digits + Terms::messageAdventDateSuffixTH();
  }
}

std::string FormatDateWithOrdinal(DateTime date, const std::string& pattern) {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const bool isEnglish = culture.Code().starts_with("en");
  if (!isEnglish) return culture.FormatDateInLocaleOrder(date, pattern);
  // The pattern must have exactly one "d", such as "d MMMM".
  const std::string patternWithPlaceholder = Chars::ReplaceAll(pattern, "d", "d_");
  const std::string text = culture.FormatDate(date, patternWithPlaceholder);  // "2_ March"
  return Chars::ReplaceAll(text, "_", Util::GetDaySuffix(DayOf(date)));
}
