// Game time, which advances frame by frame, and the device's clock.
#pragma once

#include "engine/values/DateTime.h"

namespace Clock {

// Return game time in seconds: the total since launch, and the length of the current frame.
double Now();
double DeltaTime();

UtcTime Utc();
// Returns the time in the device's time zone.
DateTime Local();
// Returns the seconds since 1970 in UTC. For local time, use ToUnixSeconds(Clock::Local()).
int64_t UnixSeconds();
// Returns how long the device has slept in total since it was switched on. In a browser, the result is only useful for
// comparing it with a later one.
std::chrono::microseconds TotalDeviceSleepTime();

// Game time advances by at most this many seconds per frame, so animations don't jump after a slow load.
inline constexpr double maxDeltaTime = 0.1;
// Called by the frame loop at the start of each frame. `seconds` is the time since the previous one.
void BeginFrame(double seconds);

// For tests and tools. After SetUtc, the clock advances only with the frames, and the time zone is UTC unless
// SetTimeZone changes it.
void SetUtc(UtcTime time);
inline void SetUtc(DateTime shownInUtc) { SetUtc(DateTimeToUtc(shownInUtc)); }
void SetTimeZone(std::chrono::minutes aheadOfUtc);
void SetNow(double seconds);
// Moves the clock forward. Unless SetUtc was called, this looks as if the device had slept.
void Skip(std::chrono::microseconds time);
// Returns to the device's time.
void Reset();

}  // namespace Clock
