// Counts the presses of a button that changes something by one step, such as "+1".
#pragma once

#include "engine/values/Clock.h"

// Many children tap twice when they mean to tap once, so a quick second tap doesn't count at first. If a third one
// follows, the child is counting quickly, and both of them count: taps at 0, 0.2 and 0.5 seconds are 1, 0 and 2
// presses.
class TapCounter {
 public:
  // Returns how many presses this tap counts as: 0, 1 or 2.
  int RecordTapAndCountPresses() {
    constexpr double pauseInTwo = 0.25, pauseBetweenTwos = 0.4;
    const double maxPause = quickTaps > 1 ? pauseBetweenTwos : pauseInTwo;
    const bool isQuick = Clock::Now() - lastTapTime < maxPause;
    lastTapTime = Clock::Now();
    quickTaps = isQuick ? quickTaps + 1 : 1;
    if (quickTaps == 2) return 0;
    if (quickTaps == 3) return 2;
    return 1;
  }

 private:
  double lastTapTime = -1;
  int quickTaps = 0;
};
