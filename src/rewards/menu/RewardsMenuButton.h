// The menu button for the rewards that adults promise.
#pragma once

#include "engine/objects/Component.h"

class RewardsMenuButton : public Component {
 public:
  Ref<SceneObject> activeBackground;

  void MenuButtonOnClick();
  void GoToRewardsScene();

  void Awake() override;

  FIELDS(activeBackground)
};
