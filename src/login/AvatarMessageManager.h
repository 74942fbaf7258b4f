// The speech bubble of the product's character.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class AvatarMessageManager : public Component {
 public:
  static Ref<AvatarMessageManager> Instance;

  void Hide(bool animate) {}

  void Awake() override;
};
