#include "engine/values/Clock.h"

#include <algorithm>
#include <cmath>
#include <ctime>

namespace {

struct ClockState {
  double now = 0, frameLength = 0;
  // For tests and tools: the time passed to SetUtc, and the length of all frames since then.
  std::optional<UtcTime> utc;
  double sinceUtc = 0;
  std::optional<std::chrono::minutes> zone;
  std::chrono::microseconds skipped{0};
};
ClockState clockState;

// Returns how far the device's local time is ahead of UTC. Each stored value asks for it, so it's only looked up once a
// second.
std::chrono::seconds DeviceZone(int64_t unixSeconds) {
  thread_local time_t lastSecond = -1;
  thread_local tm local{};
  if (lastSecond != unixSeconds) {
    lastSecond = unixSeconds;
    tzset();  // notices if the device's time zone has changed, which localtime_r doesn't
    localtime_r(&lastSecond, &local);
  }
  return std::chrono::seconds(local.tm_gmtoff);
}

}  // namespace

double Clock::Now() { return clockState.now; }
double Clock::DeltaTime() { return clockState.frameLength; }

UtcTime Clock::Utc() {
  using namespace std::chrono;
  if (clockState.utc) return *clockState.utc + microseconds(std::llround(clockState.sinceUtc * 1e6));
  return floor<microseconds>(system_clock::now()) + clockState.skipped;
}

DateTime Clock::Local() {
  const UtcTime utc = Utc();
  const std::chrono::seconds aheadOfUtc = clockState.zone ? *clockState.zone : DeviceZone(ToUnixSeconds(utc));
  return UtcToDateTime(utc) + aheadOfUtc;
}

int64_t Clock::UnixSeconds() { return ToUnixSeconds(Utc()); }

// Subtracts a clock that stops while the device sleeps from one that keeps running. Browsers don't have CLOCK_BOOTTIME,
// so we use the time of day there. Then only the difference between two results means anything.
std::chrono::microseconds Clock::TotalDeviceSleepTime() {
  auto read = [](clockid_t id) {
    timespec time{};
    if (clock_gettime(id, &time) != 0) clock_gettime(CLOCK_REALTIME, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::microseconds(time.tv_nsec / 1000);
  };
  return read(CLOCK_BOOTTIME) - read(CLOCK_MONOTONIC) + clockState.skipped;
}

void Clock::BeginFrame(double seconds) {
  clockState.frameLength = std::clamp(seconds, 0.0, maxDeltaTime);
  clockState.now += clockState.frameLength;
  clockState.sinceUtc += seconds;  // unlike game time, the time of day has no limit per frame
}

void Clock::SetUtc(UtcTime time) {
  clockState.utc = time;
  clockState.sinceUtc = 0;
  // Tests must have the same results in every time zone.
  if (!clockState.zone) clockState.zone = std::chrono::minutes(0);
}

void Clock::SetTimeZone(std::chrono::minutes aheadOfUtc) { clockState.zone = aheadOfUtc; }
void Clock::SetNow(double seconds) { clockState.now = seconds; }

void Clock::Skip(std::chrono::microseconds time) {
  if (clockState.utc) {
    *clockState.utc += time;
  } else {
    clockState.skipped += time;
  }
}

void Clock::Reset() { clockState = {}; }
