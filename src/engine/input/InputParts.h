// What the files of this folder do for Input::Update and Input::Reset. Inside the input folder only.
#pragma once

#include <algorithm>
#include <utility>

#include "engine/values/Clock.h"

class SceneObject;

namespace InputParts {

// What comes within this time was meant for what the screen showed before. It passes as people feel it. Only the first
// frame counts no more than in game time: it may take long to make the picture, which nobody has seen until then.
class Pause {
 public:
  void Begin(double seconds) {
    left = std::max(left, seconds);
    isSeen = false;
  }
  void Pass(double seconds) {  // once a frame
    left -= std::exchange(isSeen, true) ? seconds : std::min(seconds, Clock::longestFrame);
  }
  bool IsOn() const { return left > 0; }

 private:
  double left = 0;
  bool isSeen = false;
};

void UpdatePointer();
void UpdateKeys();
void PassPresses(double seconds);  // the pauses of the finger
void ResetPointer();
void ResetKeys();
void EndEditingOutside(const SceneObject* pressed);  // a press elsewhere takes the focus away
}  // namespace InputParts
