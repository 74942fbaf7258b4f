// The needle of the star dial. Its rotation is 170 degrees for no stars, 0 for the weekly target, and below 0 for more.
#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class TargetGaugeNeedle : public Component {
 public:
  bool needleShouldBounce = false;

  // Each of these cancels the previous movement.
  Task<void> PointNeedleToStarValue(int starValue);   // without an animation
  Task<void> RotateNeedleToStarValue(int starValue);  // with a short turn
  Task<void> UpdateRotation();                        // swings the needle to this week's stars

  Task<float> CalculateNeedleAngle(int starsToRepresent);

  FIELDS(needleShouldBounce)

 private:
  int orders = 0;  // counts the calls: only the newest one moves the needle, whichever finishes last

  Task<std::optional<float>> NewestAngleFor(int stars);  // returns nothing if there has been a newer call since
  void SwingTo(float angle);                             // from 0, where UpdateRotation has put the needle
};
