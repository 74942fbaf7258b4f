// Small operations on texts. Reading a number never fails: what is none gives the fallback.
// Dates: ParseDateTime(text).value_or(earliestDateTime), see DateTime.h.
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
float ParseFloat(std::string_view text, float fallback = 0);  // 7,5 too
inline Decimal ParseDecimal(std::string_view text, Decimal fallback = {}) { return Decimal::Parse(text, fallback); }
// In one form only, such as "MMMM yyyy" with English names.
inline std::optional<DateTime> ParseDateTimeExact(std::string_view text, std::string_view format) {
  return Culture::Neutral().ParseDate(PlainDateText(text), format);
}

inline std::string RegReplace(std::string_view text, std::string_view regex, std::string_view replacement) {
  return Pattern(regex).Replace(text, replacement);
}
std::string ReplaceOnce(std::string_view text, std::string_view match, std::string_view replacement);

// A term is isolated where it stands between two of these characters, or at an end of the text: "sum" is not in
// "summary".
inline constexpr std::string_view acceptedIsolationChars = " \n.,:;";
bool ContainsIsolatedTerm(std::string_view text, std::string_view match);
std::string ReplaceOnceIfIsolated(std::string_view text, std::string_view match, std::string_view replacement);

// As often as there are whole numbers from 0 up to, but without, `times`: 2.5 gives three.
std::string Times(std::string_view text, float times);
inline std::string FirstToUpper(std::string_view text) {
  return Culture::Neutral().Upper(Chars::Part(text, 0, 1)) + Chars::Part(text, 1);
}

// Finds forbidden words anywhere and bad words that stand alone, in any letter case and with digits for letters. The
// lists must have been loaded; without them nothing is bad.
bool ContainsBadWord(std::string_view text, const Ref<Dictionaries>& dictionaries);
// In lower case, with letters for the digits that look like them: "B4D" gives "bad".
std::string ConvertFromLeet(std::string_view text);

}  // namespace StringExtensions
