#include "state/document/StateLimits.h"

#include <algorithm>

#include "engine/values/Pattern.h"

namespace {

constexpr int64_t largestCount = 50'000'000;
constexpr int64_t largestLevel = 1'000;               // the games multiply numbers that grow with it
constexpr int64_t latestTime = 4'102'444'800;         // the year 2100
constexpr int64_t beyondAnyTime = latestTime * 1000;  // even in milliseconds

// Everything is counted with, except for ids and times.
int64_t Limited(const std::string& name, int64_t value, bool withTimes) {
  static const Pattern id("(^id|Id|ID|id|Ids|_by)$|^idstudent$|^topic$");
  static const Pattern time("imestamp|[dD]ate|Unlocked|Last(Message|Purchased)|LengthTime$|^lastDroppedDay$");
  const int64_t most = name.contains("Level") ? largestLevel : largestCount;
  if ((-most <= value && value <= most) || id.Matches(name)) return value;
  if (!time.Matches(name)) return std::clamp(value, -most, most);
  if (!withTimes) return value;
  return value > beyondAnyTime ? latestTime : value < -beyondAnyTime ? 0 : value;
}

// Whether anything was changed.
bool Limit(Json& holder, bool withTimes) {
  bool changed = false;
  for (Json& item : holder.Items()) changed |= Limit(item, withTimes);
  for (auto& [name, value] : holder.Members()) {
    if (value.GetKind() == Json::Kind::Whole) {
      const int64_t whole = *value.ToWhole(), limited = Limited(name, whole, withTimes);
      if (limited == whole) continue;
      holder.Set(name, limited);
    } else if (!Limit(value, withTimes)) {
      continue;
    } else if (value.IsList()) {
      holder.Set(name, value);  // a list that is read is a copy
    }
    changed = true;
  }
  return changed;
}

}  // namespace

void LimitCountsAndTimes(Json document) { Limit(document, true); }

void LimitCounts(Json reply) { Limit(reply, false); }
