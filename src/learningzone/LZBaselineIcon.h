// The placement assessment's icon: which round comes next.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class LZBaselineIcon : public Component {
 public:
  void PopulateValues(int currentIteration, int maxIterations) {}
};
