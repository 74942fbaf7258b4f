// Rotates an object and everything below it around the vertical line through its pivot, like a door or a spinning coin.
// The object looks narrower by the angle's cosine, and mirrored from behind. Touches follow what is visible. The
// object's own scale and position don't change.
//
//   <image name="door" pivot="0 0.5" yAxisRotation="60"/>      Tweens::RotateAboutYTo(*door, 90, 2);
#pragma once

#include "engine/drawing/graphics/Visual.h"

class YAxisRotation : public Visual {
 public:
  YAxisRotation() : Visual(Role::Turn) {}

  float Degrees() const { return yAxisRotation; }  // can be more than a full turn
  void SetDegrees(float value) { Change(yAxisRotation, value); }
  // Returns a transform that narrows the object, to be applied before its own scale, rotation and position.
  Transform ProjectionTransform() const { return {.a = std::cos(yAxisRotation * std::numbers::pi_v<float> / 180)}; }

  FIELDS(yAxisRotation)

 private:
  float yAxisRotation = 0;
};
