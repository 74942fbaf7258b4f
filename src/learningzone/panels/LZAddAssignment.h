// Adds an assignment of the child's or a grown-up's choice.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class LZAddAssignment : public Component {
 public:
  int assignedBy = 0;  // Constants::UserTypes
  bool userEnteredPassword = false;

  void Show() {}
};
