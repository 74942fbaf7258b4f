#include <unicode/dtptngen.h>

#include <charconv>
#include <map>

#include "engine/values/Chars.h"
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

int ValueOfDatePart(DateTime time, char kind) {
  switch (kind) {
    case 'd': return DayOf(time);
    case 'M': return MonthOf(time);
    case 'y': return YearOf(time);
    case 'H': return HourOf(time);
    case 'm': return MinuteOf(time);
    default: return SecondOf(time);
  }
}

std::string FormatDatePart(const CultureData& data, DateTime time, DatePart part) {
  if (!part.IsValue()) return std::string(1, part.kind);
  if (part.IsName()) {
    const int index = part.kind == 'd' ? WeekdayOf(time) : MonthOf(time) - 1;
    return DatePartNames(data, part)[index];
  }
  return fmt::format("{:0{}}", ValueOfDatePart(time, part.kind), part.width);
}

class DateParser {
 public:
  DateParser(const Culture& culture, const CultureData& data, std::string_view text)
      : culture(culture), data(data), text(text) {}

  std::optional<DateTime> Parse(std::string_view pattern) {
    while (!pattern.empty()) {
      const DatePart part = TakeDatePart(pattern);
      SkipBlanks();
      const bool isBlank = Chars::IsBlank(std::string_view(&part.kind, 1));
      if (isBlank) continue;
      const bool wasThere = Take(part);
      if (!wasThere) return {};
    }
    SkipBlanks();
    if (!text.empty()) return {};

    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    const bool isValid = date.ok() && hour <= 23 && minute <= 59 && second <= 59;
    if (!isValid) return {};
    return MakeDateTime(year, month, day, hour, minute, second);
  }

 private:
  void SkipBlanks() {
    while (!text.empty() && Chars::IsBlank(text.substr(0, 1))) text.remove_prefix(1);
  }

  // Removes the part from the start of the text. Returns false if the text doesn't start with it.
  bool Take(DatePart part) {
    if (part.IsName()) return TakeName(part);
    if (part.IsValue()) return TakeNumber(part);
    if (!text.starts_with(part.kind)) return false;
    text.remove_prefix(1);
    return true;
  }

  int& ValueOf(char kind) {
    switch (kind) {
      case 'd': return day;
      case 'M': return month;
      case 'y': return year;
      case 'H': return hour;
      case 'm': return minute;
      default: return second;
    }
  }

  bool TakeNumber(DatePart part) {
    const bool isNegative = text.starts_with('-');
    if (text.empty() || isNegative) return false;
    const size_t maxDigits = part.kind == 'y' ? 4 : 2;
    const char* searchEnd = text.data() + std::min(text.size(), maxDigits);
    const auto [end, error] = std::from_chars(text.data(), searchEnd, ValueOf(part.kind));
    text.remove_prefix(end - text.data());
    return error == std::errc();
  }

  bool TakeName(DatePart part) {
    const std::vector<std::string>& names = DatePartNames(data, part);
    for (size_t i = 0; i < names.size(); ++i) {
      const std::string start = Chars::Part(text, 0, Chars::Length(names[i]));
      if (culture.Lower(start) != culture.Lower(names[i])) continue;
      text.remove_prefix(start.size());
      if (part.kind == 'M') month = int(i) + 1;  // a weekday's name doesn't change the date
      return true;
    }
    return false;
  }

  const Culture& culture;
  const CultureData& data;
  std::string_view text;
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
};

// Returns the language's own pattern for the date parts in `pattern`, which can't contain weekdays, because ICU has
// other letters for them. For its literal words, see FormatOwnPattern.
std::string PatternOfLanguage(const icu::Locale& locale, std::string_view pattern) {
  icu::UnicodeString wantedParts;
  for (char letter : pattern)
    if (DatePart{letter, 1}.IsValue()) wantedParts.append(char16_t(letter));

  UErrorCode error = U_ZERO_ERROR;
  std::unique_ptr<icu::DateTimePatternGenerator> patterns(icu::DateTimePatternGenerator::createInstance(locale, error));
  icu::UnicodeString found;
  if (U_SUCCESS(error)) found = patterns->getBestPattern(wantedParts, error);
  if (U_FAILURE(error)) return std::string(pattern);

  std::string text;
  return found.findAndReplace("L", "M").toUTF8String(text);  // ICU has L for a month on its own, we only have M
}

// Formats a date with a language's own pattern, in which literal words are in apostrophes: "d 'de' MMM".
std::string FormatOwnPattern(const CultureData& data, DateTime time, std::string_view pattern) {
  std::string text;
  bool isLiteral = false;
  while (!pattern.empty()) {
    const char next = pattern[0];
    if (next == '\'') {
      isLiteral = !isLiteral;
      pattern.remove_prefix(1);
    } else if (isLiteral) {
      text += next;
      pattern.remove_prefix(1);
    } else {
      const DatePart part = TakeDatePart(pattern);
      text += FormatDatePart(data, time, part);
    }
  }
  return text;
}

}  // namespace

std::string Culture::FormatDateInLocaleOrder(DateTime time, std::string_view pattern) const {
  const bool isEnglish = data->code.empty() || data->code.starts_with("en");
  if (isEnglish) return FormatDate(time, pattern);  // the patterns are already written for English

  static std::map<std::pair<std::string, std::string>, std::string> cache;
  std::string& localPattern = cache[{data->code, std::string(pattern)}];
  if (localPattern.empty()) localPattern = PatternOfLanguage(data->locale, pattern);
  return FormatOwnPattern(*data, time, localPattern);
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
    const DatePart part = TakeDatePart(pattern);
    text += FormatDatePart(*data, time, part);
  }
  return text;
}

std::string Culture::FormatDate(UtcTime time, std::string_view pattern) const {
  return FormatDate(UtcToDateTime(time), pattern);
}

std::optional<DateTime> Culture::ParseDate(std::string_view text, std::string_view pattern) const {
  return DateParser(*this, *data, text).Parse(pattern);
}
