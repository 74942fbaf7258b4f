#include "state/document/StateLimits.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace {

constexpr int64_t maxCount = 50'000'000;
// Lower than for other counts, because the games multiply numbers that grow with the level, which could overflow.
constexpr int64_t maxLevel = 1'000;
constexpr int64_t maxTime = 4'102'444'800;         // the year 2100
constexpr int64_t beyondAnyTime = maxTime * 1000;  // larger than any real time, even in milliseconds

// IsId and IsTime recognise members by parts of their names. A complete list isn't possible, because other versions of
// the app may store members that this one doesn't know. A count that is taken for an ID just isn't limited.

bool IsId(std::string_view name) {
  constexpr std::array endings = {"Id", "ID", "id", "Ids", "_by"};
  const bool isConceptId = name == "topic";
  if (isConceptId || name == "idstudent") return true;
  return std::ranges::any_of(endings, [=](auto ending) { return name.ends_with(ending); });
}

bool IsTime(std::string_view name) {
  constexpr std::array parts = {"timestamp", "Timestamp", "date", "Date", "Unlocked", "LastMessage", "LastPurchased"};
  if (name == "lastDroppedDay" || name.ends_with("LengthTime")) return true;
  return std::ranges::any_of(parts, [=](auto part) { return name.contains(part); });
}

int64_t ClampedTime(int64_t time) {
  if (time > beyondAnyTime) return maxTime;
  if (time < -beyondAnyTime) return 0;
  return time;
}

// Limits everything except IDs. Times are only limited if `withTimes` is true.
int64_t ClampedValue(const std::string& name, int64_t value, bool withTimes) {
  if (IsId(name)) return value;
  if (IsTime(name)) return withTimes ? ClampedTime(value) : value;
  const int64_t limit = name.contains("Level") ? maxLevel : maxCount;
  return std::clamp(value, -limit, limit);
}

bool LimitNumber(Json& holder, const std::string& name, int64_t number, bool withTimes) {
  const int64_t limitedNumber = ClampedValue(name, number, withTimes);
  if (limitedNumber == number) return false;
  holder.Set(name, limitedNumber);
  return true;
}

// Limits the numbers in an object or list, at any depth. Returns true if anything was changed. Objects are shared with
// the document, so they are changed in place. But lists are read as copies, so changed ones have to be written back.
bool Limit(Json& holder, bool withTimes) {
  bool hasChanged = false;
  for (Json& item : holder.Items()) hasChanged |= Limit(item, withTimes);
  for (auto& [name, value] : holder.Members()) {
    const bool isWholeNumber = value.GetKind() == Json::Kind::Integer;
    if (isWholeNumber) {
      hasChanged |= LimitNumber(holder, name, *value.ToInt64(), withTimes);
      continue;
    }
    const bool hasChangedInside = Limit(value, withTimes);
    if (hasChangedInside && value.IsList()) holder.Set(name, value);
    hasChanged |= hasChangedInside;
  }
  return hasChanged;
}

}  // namespace

void ClampCountsAndTimes(Json document) { Limit(document, /*withTimes=*/true); }

void ClampCounts(Json reply) { Limit(reply, /*withTimes=*/false); }
