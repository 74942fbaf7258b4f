// The drawer's button for the rewards that grown-ups promise.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class RewardsMenuButton : public Component {
 public:
  void GoToRewardsScene() {}
};
