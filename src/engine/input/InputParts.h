// Shared by the files in engine/input, and not for use elsewhere.
#pragma once

#include <algorithm>

#include "engine/values/Clock.h"

class SceneObject;

namespace InputParts {

// A time during which input is ignored, because it was meant for the previous screen. It passes in real time, but a
// slow first frame counts for at most Clock::maxDeltaTime, because nobody sees the new screen until it's drawn.
class Pause {
 public:
  void Begin(double seconds) {
    left = std::max(left, seconds);
    isSeen = false;
  }
  void Pass(double seconds) {  // once a frame
    left -= isSeen ? seconds : std::min(seconds, Clock::maxDeltaTime);
    isSeen = true;
  }
  bool IsOn() const { return left > 0; }

 private:
  double left = 0;
  bool isSeen = false;
};

void UpdatePointer();
void UpdateKeys();
void AdvanceIgnorePressTimers(double seconds);  // counts down the pauses for fingers
void ResetPointer();
void ResetKeys();
void ClearFocusUnlessPressed(const SceneObject* pressed);  // clears the focus unless its text field was pressed
}  // namespace InputParts
