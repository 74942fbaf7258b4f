#include <gtest/gtest.h>

#include "engine/values/Clock.h"

using namespace std::chrono_literals;

struct ClockTest : testing::Test {
  void SetUp() override { Clock::Reset(); }
  void TearDown() override { Clock::Reset(); }
};

TEST_F(ClockTest, SimulatedClockAdvancesWithTheFrames) {
  DateTime start = MakeDateTime(2024, 2, 28, 23, 59, 59);
  Clock::SetUtc(start);

  // Game time advances by at most 0.1 s per frame, but the time of day doesn't fall behind.
  Clock::BeginFrame(0.05);
  Clock::BeginFrame(5);
  EXPECT_DOUBLE_EQ(Clock::Now(), 0.15);
  EXPECT_DOUBLE_EQ(Clock::DeltaTime(), 0.1);
  EXPECT_EQ(UtcToDateTime(Clock::Utc()), start + 5050ms);

  for (int i = 0; i < 600; ++i) Clock::BeginFrame(1 / 60.0);
  EXPECT_EQ(UtcToDateTime(Clock::Utc()), start + 15050ms);

  Clock::Skip(24h);
  Clock::SetTimeZone(-90min);
  EXPECT_EQ(Clock::Local(), start + 24h + 15050ms - 90min);
  EXPECT_EQ(Clock::UnixSeconds(), ToUnixSeconds(start) + 86415);
}

TEST_F(ClockTest, FollowsTheDevicesClockByDefault) {
  EXPECT_LE(std::abs(Clock::UnixSeconds() - time(nullptr)), 1);
  Clock::Local();
  // While the app is open, the device travels to a country at UTC+5. The name of that time zone has the opposite sign.
  setenv("TZ", "Etc/GMT-5", 1);
  Clock::Skip(1s);  // because the time zone is only read once a second
  const DateTime local = Clock::Local();
  unsetenv("TZ");
  tzset();
  const auto difference = local - (UtcToDateTime(Clock::Utc()) + 5h);  // time passes between the two calls
  EXPECT_LT(difference, 1s);
  EXPECT_GT(difference, -1s);
}
