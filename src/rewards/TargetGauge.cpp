#include "rewards/TargetGauge.h"

#include "core/StringExtensions.h"
#include "engine/tasks/Waits.h"
#include "state/CurrentStateManager.h"

COMPONENT(TargetGauge)

Routine TargetGauge::AddStarsToGaugeOrHUD(int numberOfStarsToAdd, bool starsAlreadyAdded, float speedFactor) {
  if (!starsAlreadyAdded) CurrentStateManager::AddStars(numberOfStarsToAdd);
  pointsText->SetText(std::to_string(ParseInt(pointsText->GetText()) + numberOfStarsToAdd));
  co_await Seconds(1 / speedFactor);
  onStarsCollected.Call();
}
