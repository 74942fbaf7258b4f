// Days as the child's progress counts them: seconds of the device's own clock since 1970, cut into days.
#pragma once

#include <cstdint>

#include "engine/values/Clock.h"

namespace Days {

inline constexpr int64_t length = 86400;  // seconds

// This moment, in seconds of the local clock.
inline int64_t Now() { return ToUnixSeconds(Clock::Local()); }
// The number of the present day, and the second at which it began.
inline int64_t Today() { return Now() / length; }
inline int64_t TodayStart() { return Today() * length; }

}  // namespace Days
