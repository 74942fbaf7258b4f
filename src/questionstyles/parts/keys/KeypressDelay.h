// Ignores keys for a moment after a press, so that a double press only counts once.
//
//   if (!isTabPressed || keypressDelay.IsOn()) return;
//   …
//   keypressDelay.Begin();
#pragma once

#include "engine/values/Clock.h"

class KeypressDelay {
 public:
  void Begin(double seconds = 0.25) { end = Clock::Now() + seconds; }
  void End() { end = 0; }
  bool IsOn() const { return Clock::Now() < end; }

 private:
  double end = 0;  // in game time
};
