// Tracks how long a child plays a game, and pays out their stars. The stars are saved before they're celebrated, so
// that nobody loses them by leaving early:
//
//   visit.Begin();                                          // when the child presses Play
//   visit.AwardStars(stars, "XWords");                      // saves the stars
//   co_await GameVisit::AnimateAwardedStars(gauge, stars);  // drops them into the gauge
//   co_await BadgeManager::UpdateBadgeProgress("XWORDSSTARS");
//   GameVisit::LoadGamesMenu();
#pragma once

#include <optional>
#include <string>

#include "rewards/TargetGauge.h"

class GameVisit {
 public:
  // Start of the time that hasn't been recorded yet. This is game time, which stops while the device sleeps.
  std::optional<double> timeStarted;

  void Begin();
  int SecondsPlayed() const;  // 0 before a game has begun
  // Adds the stars to the child's totals, and to the counter "starsEarned" + `game` if one is named. Adds the stars and
  // the seconds played to today's record. Then saves the child, and restarts the count of seconds.
  void AwardStars(int stars, const std::string& game = "");
  void RecordTime() { AwardStars(0); }  // for a visit that ends without another star
  // Pays a star in the middle of a game that only shows its stars at the end. Doesn't restart the count of seconds.
  static void AwardOneStar(const std::string& game = "") { Record(1, 0, game); }
  // Like AwardStars, but with the given seconds.
  static void Record(int stars, int seconds, const std::string& game = "");
  // Reports the time for analytics. Call this before AwardStars and RecordTime, because they restart the count.
  void LogTime(const std::string& page) const;

  // Fades the gauge in and drops the stars into it. Call this after paying them. Completes when the stars have landed,
  // or immediately if there are none.
  static Task<void> AnimateAwardedStars(Ref<TargetGauge> gauge, int stars);
  static void LoadGamesMenu();
};
