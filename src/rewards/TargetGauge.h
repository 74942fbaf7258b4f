// The dial of the week's target, and the counter of its stars. New stars fly onto it.
// Not built yet: the dial. The stars are there at once.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"

class TargetGauge : public Component {
 public:
  Event<> onStarsCollected;  // the last star has arrived
  Ref<Text> pointsText;

  void PointNeedleAtStarsValue(int starsValue) { pointsText->SetText(std::to_string(starsValue)); }
  // The child's document has them already, unless `starsAlreadyAdded` is false.
  Routine AddStarsToGaugeOrHUD(int numberOfStarsToAdd, bool starsAlreadyAdded, float speedFactor);
  void SetActiveWithoutUpdate() { object->SetActive(true); }

  FIELDS(onStarsCollected, pointsText)
};
