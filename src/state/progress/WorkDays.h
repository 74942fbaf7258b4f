// Access to the daily records in the live document.
#pragma once

#include <string>
#include <vector>

#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

namespace WorkDays {

// A member of an exercise that the child has repeated to improve the score. It lists the timestamps of the earlier
// runs, because another copy of the day may still have them.
inline constexpr const char* replacedTimes = "replacedTimes";

// The latest day whose record was dropped when saving. Its stars are already in the total, so they mustn't be added
// again if another copy still has the record. If the clock was weeks ahead, even a day of this week may have been
// dropped.
inline constexpr const char* lastDropped = "lastDroppedDay";

inline std::vector<Json> All() { return CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek); }
inline int64_t TimeOf(const Json& recordOrExercise) { return recordOrExercise.Get<int64_t>("unixTimestamp", 0); }
inline std::string DateText(int64_t dayStart) {
  return Culture::Invariant().FormatDate(FromUnixSeconds(dayStart), "yyyy-MM-dd") + " 00:00:00";
}

// Returns the record of this day, or null.
Json Of(int64_t dayStart);
// Replaces that day's record, drops old days, and returns the records that are now stored.
std::vector<Json> Store(const Json& record);

}  // namespace WorkDays
