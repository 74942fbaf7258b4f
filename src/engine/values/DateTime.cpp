#include "engine/values/DateTime.h"

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"

// With colons in place of dots, "17.05.09" is a time, too.
std::string NormaliseDateText(std::string_view text) {
  const std::string normalised = Chars::ReplaceAll(Chars::Trim(text), ".", ":");
  const bool isTimestamp = normalised.contains('Z');
  if (!isTimestamp) return normalised;
  constexpr size_t sizeWithoutMilliseconds = std::string_view("2026-03-01 10:00:00").size();
  return Chars::ReplaceAll(normalised, "T", " ").substr(0, sizeWithoutMilliseconds);
}

std::optional<DateTime> ParseDateTime(std::string_view text) {
  // NormaliseDateText leaves the "T" and milliseconds if there's no "Z", and the "Z" if the text is short.
  static const Pattern iso(R"(^\s*(\d+-\d+-\d+)[T ](\d+:\d+:\d+)([.:]\d+)?Z?\s*$)");
  const std::string dateAndTime = iso.Replace(NormaliseDateText(text), "$1 $2");
  for (const char* pattern : {"yyyy-MM-dd HH:mm:ss", "yyyy-MM-dd", "MMMM yyyy"}) {
    if (const auto time = Culture::Invariant().ParseDate(dateAndTime, pattern)) return time;
  }
  return {};
}

UtcTime ParseUtcOrEarliest(std::string_view text) {
  return DateTimeToUtc(ParseDateTime(text).value_or(earliestDateTime));
}
