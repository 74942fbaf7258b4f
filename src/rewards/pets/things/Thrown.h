// Shared by accessories and tools: being dragged and thrown.
#pragma once

#include <algorithm>

#include "engine/objects/Component.h"
#include "engine/physics/RigidBody.h"
#include "engine/values/Clock.h"

namespace Pets {

// Measures the speed of a dragged item. It only stores one position per frame, because no time passes within a frame.
class VelocityTracker {
 public:
  void Begin(Vec2 place) { older = newer = {place, Clock::Now()}; }
  void Step(Vec2 place) {
    if (Clock::Now() > newer.time) older = newer;
    newer = {place, Clock::Now()};
  }
  Vec2 Displacement() const { return newer.place - older.place; }
  Vec2 VelocityFor(Vec2 displacement) const {
    // The lift may only be reported in the frame after the last movement.
    const double sinceLastMove = Clock::Now() - newer.time;
    const float seconds = float(std::max(newer.time - older.time, sinceLastMove));
    return seconds > 0 ? displacement / seconds : Vec2();
  }

 private:
  struct Sample {
    Vec2 place;
    double time = 0;
  } older, newer;
};

inline Vec2 ClampLength(Vec2 vector, float maxLength) {
  return vector.Length() > maxLength ? vector.Normalised() * maxLength : vector;
}

}  // namespace Pets
