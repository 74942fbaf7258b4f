#include <unicode/dtptngen.h>

#include <charconv>
#include <map>

#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "engine/values/culture/CultureData.h"

// Make sure that nothing overflows where chrono's hours and minutes are only 32-bit, as in a browser.
static_assert(ToUnixSeconds(MakeDateTime(9999, 12, 31)) == 253402214400);

namespace {

// A part of a date pattern: a letter such as `d` and how many of them there are, or any other character.
struct DatePart {
  char kind;
  size_t width;
  bool IsValue() const { return std::string_view("dMyHms").contains(kind); }
  bool IsName() const { return width > 2 && (kind == 'd' || kind == 'M'); }
};

DatePart TakeDatePart(std::string_view& pattern) {
  DatePart part{pattern[0], 1};
  while (part.IsValue() && part.width < pattern.size() && pattern[part.width] == part.kind) ++part.width;
  pattern.remove_prefix(part.width);
  return part;
}

const std::vector<std::string>& DatePartNames(const CultureData& data, DatePart part) {
  if (part.kind == 'd') return part.width > 3 ? data.weekdays : data.shortWeekdays;
  return part.width > 3 ? data.months : data.shortMonths;
}

std::string FormatDatePart(const CultureData& data, DateTime time, DatePart part) {
  if (part.IsName()) return DatePartNames(data, part)[part.kind == 'd' ? WeekdayOf(time) : MonthOf(time) - 1];
  int value = part.kind == 'd'   ? DayOf(time)
              : part.kind == 'M' ? MonthOf(time)
              : part.kind == 'y' ? YearOf(time)
              : part.kind == 'H' ? HourOf(time)
              : part.kind == 'm' ? MinuteOf(time)
                                 : SecondOf(time);
  return fmt::format("{:0{}}", value, part.width);
}

class DateParser {
 public:
  DateParser(const Culture& culture, const CultureData& data, std::string_view text)
      : culture(culture), data(data), text(text) {}

  std::optional<DateTime> Parse(std::string_view pattern) {
    while (!pattern.empty()) {
      DatePart part = TakeDatePart(pattern);
      SkipBlanks();
      if (!Chars::IsBlank(std::string_view(&part.kind, 1)) && !Take(part)) return {};
    }
    SkipBlanks();
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    if (!text.empty() || !date.ok() || hour > 23 || minute > 59 || second > 59) return {};
    return MakeDateTime(year, month, day, hour, minute, second);
  }

 private:
  void SkipBlanks() {
    while (!text.empty() && Chars::IsBlank(text.substr(0, 1))) text.remove_prefix(1);
  }

  bool Take(DatePart part) {
    if (part.IsName()) return TakeName(part);
    if (part.IsValue()) return TakeNumber(part);
    if (!text.starts_with(part.kind)) return false;
    text.remove_prefix(1);
    return true;
  }

  bool TakeNumber(DatePart part) {
    int& value = part.kind == 'd'   ? day
                 : part.kind == 'M' ? month
                 : part.kind == 'y' ? year
                 : part.kind == 'H' ? hour
                 : part.kind == 'm' ? minute
                                    : second;
    if (text.empty() || text[0] == '-') return false;
    const char* most = text.data() + std::min<size_t>(text.size(), part.kind == 'y' ? 4 : 2);
    auto [end, error] = std::from_chars(text.data(), most, value);
    text.remove_prefix(end - text.data());
    return error == std::errc();
  }

  bool TakeName(DatePart part) {
    auto& names = DatePartNames(data, part);
    for (size_t i = 0; i < names.size(); ++i) {
      std::string start = Chars::Part(text, 0, Chars::Length(names[i]));
      if (culture.Lower(start) != culture.Lower(names[i])) continue;
      text.remove_prefix(start.size());
      if (part.kind == 'M') month = int(i) + 1;
      return true;
    }
    return false;
  }

  const Culture& culture;
  const CultureData& data;
  std::string_view text;
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
};

// Returns the language's own pattern for the date parts in `pattern`. Literal words in it are in apostrophes.
std::string PatternOfLanguage(const icu::Locale& locale, std::string_view pattern) {
  icu::UnicodeString wanted, found;
  for (char letter : pattern)
    if (DatePart{letter, 1}.IsValue()) wanted.append(char16_t(letter));
  UErrorCode error = U_ZERO_ERROR;
  std::unique_ptr<icu::DateTimePatternGenerator> patterns(icu::DateTimePatternGenerator::createInstance(locale, error));
  if (U_SUCCESS(error)) found = patterns->getBestPattern(wanted, error);
  std::string text;
  if (U_FAILURE(error)) return std::string(pattern);
  return found.findAndReplace("L", "M").toUTF8String(text);  // ICU has L for a month on its own, we only have M
}

}  // namespace

std::string Culture::FormatDateInLocaleOrder(DateTime time, std::string_view pattern) const {
  if (data->code.empty() || data->code.starts_with("en")) return FormatDate(time, pattern);
  static std::map<std::pair<std::string, std::string>, std::string> known;
  std::string& own = known[{data->code, std::string(pattern)}];
  if (own.empty()) own = PatternOfLanguage(data->locale, pattern);

  std::string text;
  bool isWord = false;
  for (std::string_view rest = own; !rest.empty();) {
    if (isWord || rest[0] == '\'') {
      if (rest[0] == '\'') isWord = !isWord;
      else text += rest[0];
      rest.remove_prefix(1);
      continue;
    }
    const DatePart part = TakeDatePart(rest);
    text += part.IsValue() ? FormatDatePart(*data, time, part) : std::string(1, part.kind);
  }
  return text;
}

std::string Culture::MonthName(int month) const {
  return month >= 1 && month <= int(data->months.size()) ? data->months[month - 1] : "";
}

std::string Culture::WeekdayName(int weekday) const {
  return weekday >= 0 && weekday < int(data->weekdays.size()) ? data->weekdays[weekday] : "";
}

std::string Culture::FormatDate(DateTime time, std::string_view pattern) const {
  std::string text;
  while (!pattern.empty()) {
    DatePart part = TakeDatePart(pattern);
    text += part.IsValue() ? FormatDatePart(*data, time, part) : std::string(1, part.kind);
  }
  return text;
}

std::string Culture::FormatDate(UtcTime time, std::string_view pattern) const {
  return FormatDate(UtcToDateTime(time), pattern);
}

std::optional<DateTime> Culture::ParseDate(std::string_view text, std::string_view pattern) const {
  return DateParser(*this, *data, text).Parse(pattern);
}

std::string NormaliseDateText(std::string_view text) {
  std::string plain = Chars::ReplaceAll(Chars::Trim(text), ".", ":");
  return plain.contains('Z') ? Chars::ReplaceAll(plain, "T", " ").substr(0, 19) : plain;
}

std::optional<DateTime> ParseDateTime(std::string_view text) {
  static const Pattern iso(R"(^\s*(\d+-\d+-\d+)[T ](\d+:\d+:\d+)([.:]\d+)?Z?\s*$)");
  std::string plain = iso.Replace(NormaliseDateText(text), "$1 $2");
  for (const char* pattern : {"yyyy-MM-dd HH:mm:ss", "yyyy-MM-dd", "MMMM yyyy"}) {
    if (auto time = Culture::Invariant().ParseDate(plain, pattern)) return time;
  }
  return {};
}

UtcTime ParseUtcOrEarliest(std::string_view text) {
  return DateTimeToUtc(ParseDateTime(text).value_or(earliestDateTime));
}
