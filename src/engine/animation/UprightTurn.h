// Rotates an object and everything below it around the vertical line through its pivot, like a door or a spinning coin.
// Multiplies the width by the angle's cosine, for touches too, and mirrors the back. Scale and position stay the same.
//
//   <image name="door" pivot="0 0.5" uprightTurn="60"/>      Tweens::TurnUprightTo(*door, 90, 2);
#pragma once

#include "engine/drawing/graphics/Visual.h"

class UprightTurn : public Visual {
 public:
  UprightTurn() : Visual(Role::Turn) {}

  float Degrees() const { return uprightTurn; }  // can be more than a full turn
  void SetDegrees(float value) { Change(uprightTurn, value); }
  // Applied before the object's own scale, rotation and position.
  Transform Narrowing() const { return {.a = std::cos(uprightTurn * std::numbers::pi_v<float> / 180)}; }

  FIELDS(uprightTurn)

 private:
  float uprightTurn = 0;
};
