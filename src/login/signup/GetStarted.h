// Sample questions for those who have no account yet.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class GetStarted : public Component {
 public:
  void ResetProgress() {}
};
