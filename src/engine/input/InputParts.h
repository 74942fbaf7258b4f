// Shared by the files in engine/input, and not for use elsewhere.
#pragma once

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/values/Clock.h"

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
void ResetPointer();
void ResetKeys();
void ResetIgnoredInput();

void ClearFocusUnlessPressed(const SceneObject* pressed);  // clears the focus unless its text field was pressed

// If another object appears where a tap was, a second tap there is ignored for a moment.
void RememberTap(const Ref<SceneObject>& tapped, Vec2 position);
}  // namespace InputParts
