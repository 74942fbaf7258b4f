// Every purchase in the reward worlds is paid through this. The counter on the screen only shows it.
#pragma once

#include "state/document/CurrentStateManager.h"

// Takes the price off the balance as it is now. False, and nothing changes, when there are too few stars.
[[nodiscard]] inline bool SpendStars(StateSection section, int price) {
  const int balance = CurrentStateManager::GetJsonProperty(StateKeys::points.In(section));
  if (balance < price) return false;
  CurrentStateManager::SetJsonProperty(StateKeys::points.In(section), balance - price);
  return true;
}
