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

// Finds %s, %s1, %1s or %1 at the start of the text.
struct FoundMarker {
  size_t length = 0;  // 0 if there is no marker
  size_t number = 0;  // 0 if it isn't numbered

  explicit FoundMarker(std::string_view text) {
    auto take = [&](auto isWanted) { return length < text.size() && isWanted(text[length]) ? text[length++] : '\0'; };
    take([](char c) { return c == '%'; });
    char before = take(IsFormatDigit);
    char letter = take([&](char c) { return before ? c == 's' || c == 'd' : IsFormatLetter(c); });
    char after = letter && !before ? take(IsFormatDigit) : '\0';
    if (!before && !letter) length = 0;
    if (before || after) number = size_t((before ? before : after) - '0');
  }
};

}  // namespace

std::string Format(std::string_view text, std::initializer_list<FormatMarker> values) {
  std::string result;
  while (!text.empty()) {
    const FormatMarker* found = nullptr;  // the longest marker that matches, because %s1 also starts with %s
    for (const FormatMarker& value : values) {
      if (text.starts_with(value.marker) && (!found || value.marker.size() > found->marker.size())) found = &value;
    }
    result += found ? std::string_view(found->value.text) : text.substr(0, 1);
    text.remove_prefix(found ? found->marker.size() : 1);
  }
  return result;
}

std::string FormatInOrder(std::string_view text, std::span<const FormatValue> values) {
  std::string result;
  size_t next = 1;
  for (size_t at; (at = text.find('%')) != text.npos;) {
    result += text.substr(0, at);
    text.remove_prefix(at);
    FoundMarker marker(text);
    if (marker.length > 0) {
      size_t number = marker.number > 0 ? marker.number : next++;
      result += values[std::min(number, values.size()) - 1].text;
    } else {
      result += text[0];
    }
    text.remove_prefix(std::max<size_t>(marker.length, 1));
  }
  return result += text;
}

std::string FormatWithName(std::string_view text, const std::string& name) {
  const size_t marker = text.find("%s");
  if (!name.empty() || marker == text.npos) return Format(text, name);
  static const Pattern commaAtEnd("[ ,，、]+$"), commaAtStart("^[ ,，、]+");
  const std::string before = commaAtEnd.Replace(text.substr(0, marker), ""), after(text.substr(marker + 2));
  const bool beginsSentence = before.empty() || before.ends_with("¡") || before.ends_with("¿");
  return before + (beginsSentence ? FirstToUpper(commaAtStart.Replace(after, "")) : after);
}

std::string NumberExtensions::ToOrdinal(int number) {
  std::string digits = std::to_string(number);
  if (number < 0) return digits;
  bool isTeen = number / 10 % 10 == 1;
  switch (isTeen ? 0 : number % 10) {
    case 1: return digits + Terms::messageAdventDateSuffixST();
    case 2: return digits + Terms::messageAdventDateSuffixND();
    case 3: return digits + Terms::messageAdventDateSuffixRD();
    default: return digits + Terms::messageAdventDateSuffixTH();
  }
}

std::string FormatDateWithOrdinal(DateTime date, const std::string& pattern) {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  if (!culture.Code().starts_with("en")) return culture.FormatDateInLocaleOrder(date, pattern);
  const std::string text = culture.FormatDate(date, Chars::ReplaceAll(pattern, "d", "d_"));
  return Chars::ReplaceAll(text, "_", Util::GetDaySuffix(DayOf(date)));
}
