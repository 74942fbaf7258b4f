// The list of assignments that the child can start.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class AddedAssignments : public Component {
 public:
  void Show() {}
};
