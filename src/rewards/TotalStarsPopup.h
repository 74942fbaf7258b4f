// How many stars the child has earned, spent and left to spend.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class TotalStarsPopup : public Component {
 public:
  void Show() {}
};
