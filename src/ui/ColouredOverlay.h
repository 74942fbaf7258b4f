// The tint over the whole screen that makes reading easier for some children.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class ColouredOverlay : public Component {
 public:
  static Ref<ColouredOverlay> Instance;

  void UpdateColor() {}  // as the child has chosen; none while nobody is signed in

  void Awake() override;
};
