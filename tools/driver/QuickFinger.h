// While one of these exists, each Hand waits exactly this many seconds between its taps, whether presses count yet or
// not. That way, a test notices ignored presses.
//
//   const QuickFinger quick(0.3);
#pragma once

class QuickFinger {
 public:
  explicit QuickFinger(double pause);
  ~QuickFinger();
  QuickFinger(const QuickFinger&) = delete;
};
