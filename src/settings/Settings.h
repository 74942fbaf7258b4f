// The grown-ups' pages.
// Not built yet
#pragma once

#include "engine/objects/Component.h"
#include "engine/widgets/Button.h"

class Settings : public Component {
 public:
  Optional<Button> startingTabOverride, parentDetailsButton;
};
