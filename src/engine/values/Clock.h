// The time: game time, which runs with the frames, and the clock on the wall.
#pragma once

#include "engine/values/DateTime.h"

namespace Clock {

// Seconds of game time since the start, and how many of them the present frame took.
double Now();
double FrameLength();

UtcTime Utc();
// As the device shows it, in its time zone.
DateTime Local();
// Seconds since the start of 1970, UTC. For those of the local clock: ToUnixSeconds(Clock::Local()).
int64_t UnixSeconds();
// How long the device has slept since it was switched on.
std::chrono::microseconds Asleep();

// Game time grows by at most this much in a frame, so that animations go on smoothly after a slow load.
inline constexpr double longestFrame = 0.1;
// For the frame loop: a frame begins, so long after the last one.
void BeginFrame(double seconds);

// For tests. Once it is set, the clock on the wall runs with the frames only, and UTC is the time zone.
void SetUtc(UtcTime time);
inline void SetUtc(DateTime shownInUtc) { SetUtc(UtcFrom(shownInUtc)); }
void SetZone(std::chrono::minutes aheadOfUtc);
void SetNow(double seconds);
// Moves the clock on the wall, as if the device had slept.
void Skip(std::chrono::microseconds time);
// Back to the device's time.
void Reset();

}  // namespace Clock
