// Registers a pupil of a school.
// Not built yet
#pragma once

#include <optional>

#include "data/records/Parent.h"
#include "engine/objects/Component.h"

class RegisterStudent : public Component {
 public:
  std::optional<Parent> parent;
};
