// The strip of tools: drawing pad, multiplication square, magnifier.
// Not built yet: it stays hidden.
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"

class Toolbar : public Component {
 public:
  void Reset(const std::vector<std::string>& extraTools = {}) {}  // for a new question
};
