// Small text functions. Parsing a number never fails: invalid text returns the fallback.
// For dates, use ParseDateTime(text).value_or(earliestDateTime); see DateTime.h.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/objects/Ref.h"
#include "engine/values/Chars.h"
#include "engine/values/Decimal.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"

class Dictionaries;

inline namespace StringExtensions {

int ParseInt(std::string_view text, int fallback = 0);
int64_t ParseLong(std::string_view text, int64_t fallback = 0);
float ParseFloat(std::string_view text, float fallback = 0);  // also accepts "7,5"
inline Decimal ParseDecimal(std::string_view text, Decimal fallback = {}) { return Decimal::Parse(text, fallback); }
// Accepts only the given format, such as "MMMM yyyy" with English names.
inline std::optional<DateTime> ParseDateTimeExact(std::string_view text, std::string_view format) {
  return Culture::Invariant().ParseDate(NormaliseDateText(text), format);
}

inline std::string RegReplace(std::string_view text, std::string_view regex, std::string_view replacement) {
  return Pattern(regex).Replace(text, replacement);
}
std::string ReplaceOnce(std::string_view text, std::string_view match, std::string_view replacement);

// A term is isolated if it has one of these characters, or the start or end of the text, on each side. So "summary"
// doesn't contain "sum".
inline constexpr std::string_view acceptedIsolationChars = " \n.,:;";
bool ContainsIsolatedTerm(std::string_view text, std::string_view match);
std::string ReplaceOnceIfIsolated(std::string_view text, std::string_view match, std::string_view replacement);

// Repeats the text. A fraction counts as a whole repetition: 2.5 gives three.
std::string Times(std::string_view text, float times);
inline std::string FirstToUpper(std::string_view text) {
  return Culture::Invariant().Upper(Chars::Part(text, 0, 1)) + Chars::Part(text, 1);
}

// Returns true for forbidden words anywhere in the text, and for bad words on their own. Ignores case, and recognises
// digits used as letters. Nothing is bad until the word lists have been loaded.
bool ContainsBadWord(std::string_view text, const Ref<Dictionaries>& dictionaries);
// The same for a report or feedback, which may contain numbers such as 455 and 45s.
bool ReportContainsBadWord(std::string_view text, const Ref<Dictionaries>& dictionaries);
// Converts to lower case, and replaces digits with the letters that they look like: "B4D" gives "bad".
std::string ConvertFromLeet(std::string_view text);

}  // namespace StringExtensions
