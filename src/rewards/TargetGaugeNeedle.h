// The needle of the star dial. Its rotation: 180 degrees is no star, 0 the week's target, below that more than it.
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class TargetGaugeNeedle : public Component {
 public:
  bool needleShouldBounce = false;

  // Each of these ends the movement before it.
  Task<void> PointNeedleToStarValue(int starValue);   // at once
  Task<void> RotateNeedleToStarValue(int starValue);  // in a short turn
  Task<void> UpdateRotation();                        // swings to the week's stars

  Task<float> CalculateNeedleAngle(int starsToRepresent);

  FIELDS(needleShouldBounce)

 private:
  int orders = 0;  // given so far; the newest counts, whichever answer comes last

  void Swing(float angle);
};
