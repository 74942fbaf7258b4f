// DateTime is a date and time as a wall clock shows it, without a time zone. UtcTime is a point in time, the same all
// over the world, and is what the backend uses. The compiler doesn't let you mix up the two. Days and hours are added
// and compared as usual: time + std::chrono::days(1) < other.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string_view>

using DateTime = std::chrono::local_time<std::chrono::microseconds>;
using UtcTime = std::chrono::sys_time<std::chrono::microseconds>;

constexpr DateTime MakeDateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
  using namespace std::chrono;
  return DateTime(local_days(std::chrono::year(year) / month / day)) + hours(hour) + minutes(minute) + seconds(second);
}

// Used where stored data has no date.
constexpr DateTime earliestDateTime = MakeDateTime(1, 1, 1);

// Convert between a UtcTime and its DateTime in UTC, for strings that contain UTC timestamps.
constexpr DateTime UtcToDateTime(UtcTime time) { return DateTime(time.time_since_epoch()); }
constexpr UtcTime DateTimeToUtc(DateTime shown) { return UtcTime(shown.time_since_epoch()); }

// Returns the same date at 0:00.
constexpr DateTime StartOfDay(DateTime time) { return std::chrono::floor<std::chrono::days>(time); }

constexpr std::chrono::year_month_day DateOf(DateTime time) {
  return std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(time));
}
constexpr int YearOf(DateTime time) { return int(DateOf(time).year()); }
constexpr int MonthOf(DateTime time) { return int(unsigned(DateOf(time).month())); }
constexpr int DayOf(DateTime time) { return int(unsigned(DateOf(time).day())); }
// Returns 0 for Sunday.
constexpr int WeekdayOf(DateTime time) {
  return int(std::chrono::weekday(std::chrono::floor<std::chrono::days>(time)).c_encoding());
}
constexpr int HourOf(DateTime time) { return int((time - StartOfDay(time)) / std::chrono::hours(1)); }
constexpr int MinuteOf(DateTime time) { return int((time - StartOfDay(time)) / std::chrono::minutes(1) % 60); }
constexpr int SecondOf(DateTime time) { return int((time - StartOfDay(time)) / std::chrono::seconds(1) % 60); }

// Returns the seconds since 1970, without any time zone conversion.
constexpr int64_t ToUnixSeconds(DateTime time) {
  return std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count();
}
constexpr DateTime FromUnixSeconds(int64_t seconds) { return DateTime(std::chrono::seconds(seconds)); }
constexpr int64_t ToUnixSeconds(UtcTime time) { return ToUnixSeconds(UtcToDateTime(time)); }

// Parses the formats that stored data and the backend use, whatever the language: "2024-05-31 17:05:09", "2024-05-31",
// "2024-05-31T17:05:09.123Z" (not converted to local time) and "May 2024" (the 1st). Returns nullopt for anything else.
std::optional<DateTime> ParseDateTime(std::string_view text);
// Parses UTC timestamps in the same formats. Returns the earliest time for anything else.
UtcTime ParseUtcOrEarliest(std::string_view text);
// Trims the text and replaces full stops with colons. "2026-03-01T10:00:00.000Z" becomes "2026-03-01 10:00:00", without
// a time zone conversion.
std::string NormaliseDateText(std::string_view text);
