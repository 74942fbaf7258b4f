// DateTime is a date and time as a clock on the wall shows it, without a time zone. UtcTime is a moment, the same for
// the whole world; the backend speaks of those. The two can't be compared or taken for each other. Days and hours are
// added and compared as usual: time + std::chrono::days(1) < other.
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

// Stands for "no date" where stored data has none.
constexpr DateTime earliestDateTime = MakeDateTime(1, 1, 1);

// What clocks in Greenwich show in winter, and the other way round: for texts that are written in UTC.
constexpr DateTime DateTimeOf(UtcTime time) { return DateTime(time.time_since_epoch()); }
constexpr UtcTime UtcFrom(DateTime shown) { return UtcTime(shown.time_since_epoch()); }

// The same date at 0:00.
constexpr DateTime StartOfDay(DateTime time) { return std::chrono::floor<std::chrono::days>(time); }

constexpr std::chrono::year_month_day DateOf(DateTime time) {
  return std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(time));
}
constexpr int YearOf(DateTime time) { return int(DateOf(time).year()); }
constexpr int MonthOf(DateTime time) { return int(unsigned(DateOf(time).month())); }
constexpr int DayOf(DateTime time) { return int(unsigned(DateOf(time).day())); }
// 0 is Sunday.
constexpr int WeekdayOf(DateTime time) {
  return int(std::chrono::weekday(std::chrono::floor<std::chrono::days>(time)).c_encoding());
}
constexpr int HourOf(DateTime time) { return int((time - StartOfDay(time)) / std::chrono::hours(1)); }
constexpr int MinuteOf(DateTime time) { return int((time - StartOfDay(time)) / std::chrono::minutes(1) % 60); }
constexpr int SecondOf(DateTime time) { return int((time - StartOfDay(time)) / std::chrono::seconds(1) % 60); }

// Seconds since the start of 1970 on the same clock. No time zone comes in.
constexpr int64_t ToUnixSeconds(DateTime time) {
  return std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count();
}
constexpr DateTime FromUnixSeconds(int64_t seconds) { return DateTime(std::chrono::seconds(seconds)); }
constexpr int64_t ToUnixSeconds(UtcTime time) { return ToUnixSeconds(DateTimeOf(time)); }

// Reads the forms that stored data and the backend use, in every language alike: "2024-05-31 17:05:09", "2024-05-31",
// "2024-05-31T17:05:09.123Z" (the time as it stands there) and "May 2024", the 1st. None for anything else.
std::optional<DateTime> ParseDateTime(std::string_view text);
// The same forms, for a text that tells UTC. None is the earliest time.
UtcTime ParseUtc(std::string_view text);
// Trimmed, with colons for points; "2026-03-01T10:00:00.000Z" becomes "2026-03-01 10:00:00", in no other zone.
std::string PlainDateText(std::string_view text);
