// The day records of the live document, as the parts of this folder read them.
#pragma once

#include <string>
#include <vector>

#include "engine/values/culture/Culture.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

namespace WorkDays {

// Of an improved exercise: when the runs that it replaced were made. Another copy of the day may still have them.
inline constexpr const char* replacedTimes = "replacedTimes";

// The latest day that a save has let go. With a clock that is weeks ahead it is one of this week, and its stars are
// counted: they must not come again with another copy.
inline constexpr const char* lastDropped = "lastDroppedDay";

inline std::vector<Json> All() { return CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek); }
inline int64_t TimeOf(const Json& recordOrExercise) { return recordOrExercise.Get<int64_t>("unixTimestamp", 0); }
inline std::string DateText(int64_t dayStart) {
  return Culture::Neutral().FormatDate(FromUnixSeconds(dayStart), "yyyy-MM-dd") + " 00:00:00";
}

// The first record of this day, or null.
Json Of(int64_t dayStart);
// Puts the record in the place of the day's old one, and lets old days go. Gives what is now stored.
std::vector<Json> Store(const Json& record);

}  // namespace WorkDays
