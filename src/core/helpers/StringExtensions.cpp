#include "core/helpers/StringExtensions.h"

#include <algorithm>
#include <utility>

#include "core/content/Dictionaries.h"
#include "engine/values/Numbers.h"

namespace {

// Returns the byte offset of the first isolated occurrence.
size_t FindIsolatedTerm(std::string_view text, std::string_view match) {
  auto isEdge = [&](size_t at) { return at >= text.size() || acceptedIsolationChars.contains(text[at]); };
  size_t at = text.find(match);
  while (at != text.npos && !(isEdge(at - 1) && isEdge(at + match.size()))) at = text.find(match, at + 1);
  return at;
}

std::string ReplaceTermAt(size_t at, std::string_view text, std::string_view match, std::string_view replacement) {
  std::string result(text);
  return at == text.npos ? result : result.replace(at, match.size(), replacement);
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
  if (dictionaries->allowedNames.Contains(Culture::Invariant().Upper(Chars::Trim(text)))) return false;
  std::string plain = ConvertFromLeet(text);
  auto isInside = [&](const std::string& word) { return plain.contains(ConvertFromLeet(word)); };
  auto standsAlone = [&](const std::string& word) {
    return Pattern("\\b" + Pattern::Escape(ConvertFromLeet(word)) + "\\b").IsFoundIn(plain);
  };
  return std::ranges::any_of(dictionaries->forbiddenWords, isInside) ||
         std::ranges::any_of(dictionaries->badWords, standsAlone);
}

std::string ConvertFromLeet(std::string_view text) {
  constexpr std::string_view letters = "oiz3asgtbg";  // 3 stays
  std::string result = Culture::Invariant().Lower(text);
  for (char& c : result)
    if (c >= '0' && c <= '9') c = letters[c - '0'];
  return result;
}

}  // namespace StringExtensions
