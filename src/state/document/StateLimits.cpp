#include "state/document/StateLimits.h"

#include <algorithm>

#include "engine/values/Pattern.h"

namespace {

constexpr int64_t largestCount = 50'000'000;
constexpr int64_t latestTime = 4'102'444'800;         // the year 2100
constexpr int64_t beyondAnyTime = latestTime * 1000;  // even in milliseconds

int64_t Limited(const std::string& name, int64_t value) {
  static const Pattern id("(^id|Id|ID|id|Ids)$|^idstudent$|^topic$");
  static const Pattern time("imestamp|[dD]ate|Unlocked");
  static const Pattern count(
      "[pP]oints|[sS]tars|[cC]ount|[sS]treak|[tT]imes|^seconds|^timeSpent$|^start$|^workLastDone$|Days$|DayProgressed");
  if (id.Matches(name)) return value;
  if (count.Matches(name) && !time.Matches(name)) return std::clamp(value, -largestCount, largestCount);
  return value > beyondAnyTime ? latestTime : value < -beyondAnyTime ? 0 : value;
}

// Whether anything was changed.
bool Limit(Json& holder) {
  bool changed = false;
  for (Json& item : holder.Items()) changed |= Limit(item);
  for (auto& [name, value] : holder.Members()) {
    const int64_t whole = value.GetKind() == Json::Kind::Whole ? *value.ToWhole() : 0;
    if (whole > largestCount || whole < -largestCount) {
      const int64_t limited = Limited(name, whole);
      if (limited == whole) continue;
      holder.Set(name, limited);
    } else if (!Limit(value)) {
      continue;
    } else if (value.IsList()) {
      holder.Set(name, value);  // a list that is read is a copy
    }
    changed = true;
  }
  return changed;
}

}  // namespace

void LimitCountsAndTimes(Json document) { Limit(document); }
