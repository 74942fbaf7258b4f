// Days as counted in the child's progress: the number of days since 1970, by the device's local time.
#pragma once

#include <cstdint>

#include "engine/values/Clock.h"

namespace Days {

inline constexpr int64_t length = 86400;  // seconds

// Seconds since 1970, in local time.
inline int64_t Now() { return ToUnixSeconds(Clock::Local()); }
// Today as a number of days since 1970, and the second at which it began.
inline int64_t Today() { return Now() / length; }
inline int64_t TodayStart() { return Today() * length; }

}  // namespace Days
