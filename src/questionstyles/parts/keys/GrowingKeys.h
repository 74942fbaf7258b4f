// On a keyboard at the foot of the answers: its keys grow down into the height that a narrow window has to spare.
// Its upper edge stays, so the style needs to know nothing of it.
#pragma once

#include "engine/objects/Component.h"

class GrowingKeys : public Component {
 public:
  void LateUpdate() override;

 private:
  float grown = 0;
};
