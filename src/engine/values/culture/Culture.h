// Formats and compares strings for a language and region: Culture("en-GB").FormatDate(day, "dddd d MMM yyyy").
// There is no global current culture, and only `DeviceCultureCode` depends on the device's settings.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/values/DateTime.h"
#include "engine/values/Decimal.h"

class Culture {
 public:
  // If the language is unknown, this is the neutral culture.
  explicit Culture(std::string_view code);
  // Returns the culture for data, with English names, and "." in numbers. Its code is empty.
  static const Culture& Invariant();
  // Returns the language that the device is set to: "pt-BR", or "pt" if it has no region.
  static std::string DeviceCultureCode();

  const std::string& Code() const;

  std::string Upper(std::string_view text) const;
  std::string Lower(std::string_view text) const;
  std::string Title(std::string_view text) const;  // Capitalises Each Word
  // Rewrites the text with characters that every keyboard has: "Zoë" becomes "Zoe", "小明" becomes "xiao ming".
  // Cyrillic and other scripts stay as they are.
  static std::string TransliterateToLatin(std::string_view text);
  // Compares by dictionary order. Returns a negative number if `a` comes first, a positive number if `b` does, or else
  // 0.
  int Compare(std::string_view a, std::string_view b) const;

  // Formats: "n2" groups digits and has 2 decimal places; "0.0##" has 1 to 3. Without a format, all decimal places are
  // shown, but a float is rounded to 7 digits. Halves are rounded away from 0, as children learn it.
  std::string FormatNumber(const Decimal& value, std::string_view format = {}) const;
  std::string FormatNumber(double value, std::string_view format = {}) const;
  std::string FormatNumber(float value, std::string_view format = {}) const;
  std::string FormatNumber(int value, std::string_view format = {}) const {
    return FormatNumber(Decimal(value), format);
  }
  const std::string& DecimalSeparator() const;

  std::string MonthName(int month) const;      // 1 to 12
  std::string WeekdayName(int weekday) const;  // 0 is Sunday
  // Patterns: d dd day, ddd dddd weekday, M MM MMM MMMM month, yyyy year, H HH hour, m mm minute, s ss second. All
  // other characters are copied.
  std::string FormatDate(DateTime time, std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;
  std::string FormatDate(UtcTime time, std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;  // in UTC
  // Writes the parts named in the pattern as this language does: "5 de fev. de 2024" for "d MMM yyyy".
  std::string FormatDateInLocaleOrder(DateTime time, std::string_view pattern) const;
  // Accepts extra or missing white space, and numbers without leading zeros.
  std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern) const;

 private:
  std::shared_ptr<const struct CultureData> data;
};
