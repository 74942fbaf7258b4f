// The badges button in the main menu's drawer. The backend decides which of the two badge pages it opens.
#pragma once

#include "engine/objects/Component.h"

class BadgesMenuButton : public Component {
 public:
  Ref<SceneObject> activeBackground;

  void MenuButtonOnClick();
  void GoToBadges();

  void Awake() override;

  FIELDS(activeBackground)
};
