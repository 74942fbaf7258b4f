// While one of these exists, each Hand waits exactly this many seconds between taps, even if the app still ignores
// presses then. That way, a test notices ignored presses.
//
//   const ScopedTapPause quick(0.3);
#pragma once

class ScopedTapPause {
 public:
  explicit ScopedTapPause(double pause);
  ~ScopedTapPause();
  ScopedTapPause(const ScopedTapPause&) = delete;
};
