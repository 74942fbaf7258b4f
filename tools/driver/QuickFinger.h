// While one of these lives, each Hand waits only so many seconds between its taps, whether presses count or not. So a
// test notices a press that is swallowed.
//
//   const QuickFinger quick(0.3);
#pragma once

class QuickFinger {
 public:
  explicit QuickFinger(double pause);
  ~QuickFinger();
  QuickFinger(const QuickFinger&) = delete;
};
