#include "core/helpers/StringExtensions.h"

#include <algorithm>

#include "core/content/Dictionaries.h"
#include "engine/values/Numbers.h"

namespace {

// Returns the byte offset of the first isolated occurrence.
size_t FindIsolatedTerm(std::string_view text, std::string_view match) {
  auto isSeparator = [&](size_t offset) {
    return offset >= text.size() || acceptedIsolationChars.contains(text[offset]);
  };
  for (size_t start = text.find(match); start != text.npos; start = text.find(match, start + 1)) {
    const bool isSeparateBefore = start == 0 || isSeparator(start - 1);
    const bool isSeparateAfter = isSeparator(start + match.size());
    if (isSeparateBefore && isSeparateAfter) return start;
  }
  return text.npos;
}

std::string ReplaceTermAt(size_t offset, std::string_view text, std::string_view match, std::string_view replacement) {
  std::string result(text);
  if (offset == text.npos) return result;
  return result.replace(offset, match.size(), replacement);
}

}  // namespace

inline namespace StringExtensions {

int ParseInt(std::string_view text, int fallback) {
  auto number = ParseInt64(text);
  return number && std::in_range<int>(*number) ? int(*number) : fallback;
}

int64_t ParseLong(std::string_view text, int64_t fallback) { return ParseInt64(text).value_or(fallback); }

float ParseFloat(std::string_view text, float fallback) {
  std::string plain(text);
  std::ranges::replace(plain, ',', '.');
  return float(ParseDouble(plain).value_or(fallback));
}

std::string ReplaceOnce(std::string_view text, std::string_view match, std::string_view replacement) {
  return ReplaceTermAt(text.find(match), text, match, replacement);
}

bool ContainsIsolatedTerm(std::string_view text, std::string_view match) {
  return FindIsolatedTerm(text, match) != text.npos;
}

std::string ReplaceOnceIfIsolated(std::string_view text, std::string_view match, std::string_view replacement) {
  return ReplaceTermAt(FindIsolatedTerm(text, match), text, match, replacement);
}

std::string Times(std::string_view text, float times) {
  std::string result;
  for (int i = 0; float(i) < times; ++i) result += text;
  return result;
}

bool ContainsBadWord(std::string_view text, const Ref<Dictionaries>& dictionaries) {
  if (Chars::IsBlank(text) || !dictionaries) return false;
  const bool isAllowedName = dictionaries->allowedNames.Contains(Culture::Invariant().Upper(Chars::Trim(text)));
  if (isAllowedName) return false;

  const std::string plainText = ConvertFromLeet(text);
  // Also convert the words, because they are in upper case.
  auto isInText = [&](const std::string& word) { return plainText.contains(ConvertFromLeet(word)); };
  auto isWholeWordInText = [&](const std::string& word) {
    return Pattern("\\b" + Pattern::Escape(ConvertFromLeet(word)) + "\\b").IsFoundIn(plainText);
  };
  return std::ranges::any_of(dictionaries->forbiddenWords, isInText) ||
         std::ranges::any_of(dictionaries->badWords, isWholeWordInText);
}

bool ReportContainsBadWord(std::string_view text, const Ref<Dictionaries>& dictionaries) {
  static const Pattern number(R"(\b\d+\p{L}?\b)");
  return ContainsBadWord(number.Replace(text, "-"), dictionaries);
}

std::string ConvertFromLeet(std::string_view text) {
  constexpr std::string_view lettersForDigits = "oiz3asgtbg";  // 3 stays
  std::string result = Culture::Invariant().Lower(text);
  for (char& character : result) {
    const bool isDigit = character >= '0' && character <= '9';
    if (isDigit) character = lettersForDigits[character - '0'];
  }
  return result;
}

}  // namespace StringExtensions
