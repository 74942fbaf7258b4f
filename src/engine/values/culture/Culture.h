// How a language and region write things: Culture("en-GB").FormatDate(day, "dddd d MMM yyyy").
// The selected one is held by whoever selects it; nothing here depends on the device's settings.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/values/DateTime.h"
#include "engine/values/Decimal.h"

class Culture {
 public:
  // An unknown language gives the neutral culture.
  explicit Culture(std::string_view code);
  // For data: English names, "." in numbers. Its code is empty.
  static const Culture& Neutral();
  // What the device is set to: "pt-BR", or "pt" when nobody chose a region.
  static std::string CodeOfDevice();

  const std::string& Code() const;

  std::string Upper(std::string_view text) const;
  std::string Lower(std::string_view text) const;
  std::string Title(std::string_view text) const;  // Each Word
  // Letters and signs as every keyboard has them: "Zoë" is "Zoe", "小明" is "xiao ming". Cyrillic ones and others stay.
  static std::string PlainLatin(std::string_view text);
  // Negative, 0 or positive, as a dictionary would sort.
  int Compare(std::string_view a, std::string_view b) const;

  // Formats: "n2" groups digits and has 2 places; "0.0##" has 1 to 3 places; without one the number as it is, a float
  // to its 7th digit. Halves are rounded up, as children learn it.
  std::string FormatNumber(const Decimal& value, std::string_view format = {}) const;
  std::string FormatNumber(double value, std::string_view format = {}) const;
  std::string FormatNumber(float value, std::string_view format = {}) const;
  std::string FormatNumber(int value, std::string_view format = {}) const {
    return FormatNumber(Decimal(value), format);
  }
  const std::string& DecimalSeparator() const;

  std::string MonthName(int month) const;      // 1 to 12
  std::string WeekdayName(int weekday) const;  // 0 is Sunday
  // Patterns: d dd day, ddd dddd weekday, M MM MMM MMMM month, yyyy year, H HH hour, m mm minute, s ss second. All else
  // stands for itself.
  std::string FormatDate(DateTime time, std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;
  std::string FormatDate(UtcTime time, std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;  // in UTC
  // The day, month and year that the pattern names, as this language joins them: "5 de fev. de 2024" for "d MMM yyyy".
  std::string FormatDateInWords(DateTime time, std::string_view pattern) const;
  // White space may be anywhere, and leading zeros may be missing.
  std::optional<DateTime> ParseDate(std::string_view text, std::string_view pattern) const;

 private:
  std::shared_ptr<const struct CultureData> data;
};
