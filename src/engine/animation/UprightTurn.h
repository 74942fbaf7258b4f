// Turns an object with all below it about the upright line through its pivot, like a door or a spinning coin: it is
// drawn and touched at width × cosine, and mirrored from behind. Its scale and its place stay as they are.
//
//   <image name="door" pivot="0 0.5" uprightTurn="60"/>      Tweens::TurnUprightTo(*door, 90, 2);
#pragma once

#include "engine/drawing/graphics/Visual.h"

class UprightTurn : public Visual {
 public:
  UprightTurn() : Visual(Role::Turn) {}

  float Degrees() const { return uprightTurn; }  // full turns count too
  void SetDegrees(float value) { Change(uprightTurn, value); }
  // Comes before the object's own scale, rotation and place.
  Transform Narrowing() const { return {.a = std::cos(uprightTurn * std::numbers::pi_v<float> / 180)}; }

  FIELDS(uprightTurn)

 private:
  float uprightTurn = 0;
};
