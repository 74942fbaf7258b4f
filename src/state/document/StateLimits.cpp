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

bool IsId(std::string_view name) {
  constexpr std::array endings = {"Id", "ID", "id", "Ids", "_by"};
  return name == "idstudent" || name == "topic" ||
         std::ranges::any_of(endings, [=](auto ending) { return name.ends_with(ending); });
}

bool IsTime(std::string_view name) {
  constexpr std::array parts = {"imestamp", "date", "Date", "Unlocked", "LastMessage", "LastPurchased"};
  return name == "lastDroppedDay" || name.ends_with("LengthTime") ||
         std::ranges::any_of(parts, [=](auto part) { return name.contains(part); });
}

// Limits everything except IDs. Times are only limited if `withTimes` is true.
int64_t ClampedValue(const std::string& name, int64_t value, bool withTimes) {
  const int64_t most = name.contains("Level") ? maxLevel : maxCount;
  if ((-most <= value && value <= most) || IsId(name)) return value;
  if (!IsTime(name)) return std::clamp(value, -most, most);
  if (!withTimes) return value;
  return value > beyondAnyTime ? maxTime : value < -beyondAnyTime ? 0 : value;
}

// Returns true if anything was changed.
bool Limit(Json& holder, bool withTimes) {
  bool changed = false;
  for (Json& item : holder.Items()) changed |= Limit(item, withTimes);
  for (auto& [name, value] : holder.Members()) {
    if (value.GetKind() == Json::Kind::Integer) {
      const int64_t whole = *value.ToInt64(), limited = ClampedValue(name, whole, withTimes);
      if (limited == whole) continue;
      holder.Set(name, limited);
    } else if (!Limit(value, withTimes)) {
      continue;
    } else if (value.IsList()) {
      holder.Set(name, value);  // lists are read as copies, so write it back
    }
    changed = true;
  }
  return changed;
}

}  // namespace

void ClampCountsAndTimes(Json document) { Limit(document, true); }

void ClampCounts(Json reply) { Limit(reply, false); }
