// The drawer's button for the badges. Which of the two pages it opens, the backend says.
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
