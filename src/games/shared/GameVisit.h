// A child's time in a game, and its end. The stars are saved first and celebrated then, so that nobody loses them by
// leaving early:
//
//   visit.Begin();                                   // play was pressed
//   visit.Pay(stars, "XWords");                      // they are the child's now
//   co_await GameVisit::Celebrate(gauge, stars);     // they have fallen
//   co_await BadgeManager::UpdateBadgeProgress("XWORDSSTARS");
//   GameVisit::BackToGames();
#pragma once

#include <optional>
#include <string>

#include "rewards/TargetGauge.h"

class GameVisit {
 public:
  // Of the time that is not recorded yet. In game time: while the device sleeps, nobody plays.
  std::optional<double> timeStarted;

  void Begin();
  int SecondsPlayed() const;  // 0 before a game has begun
  // Adds the stars to the child's totals, to today's record together with the seconds played, and to the counter
  // "starsEarned" + `game` if one is named. Saves the child. The seconds count anew from here. No stars: only the time.
  void Pay(int stars, const std::string& game = "");
  // In a game that goes on, and shows its stars only at the end. The seconds go on counting.
  static void PayOneStar(const std::string& game = "") { Record(1, 0, game); }
  static void Record(int stars, int seconds, const std::string& game = "");  // as Pay does
  void LogTime(const std::string& page) const;                               // for the analytics; before Pay

  // Fades the gauge in and lets stars fall that are paid already. Ends when they have landed; at once without stars.
  static Task<void> Celebrate(Ref<TargetGauge> gauge, int stars);
  static void BackToGames();
};
