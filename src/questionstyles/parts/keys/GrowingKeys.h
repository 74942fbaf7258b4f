// Added to a keyboard at the bottom of the answers: makes its keys taller if a narrow window leaves room below. The top
// edge stays where it is, so styles don't need to know about this.
#pragma once

#include "engine/objects/Component.h"

class GrowingKeys : public Component {
 public:
  void LateUpdate() override;

 private:
  float grown = 0;  // how much taller the keyboard is now than in the layout
};
