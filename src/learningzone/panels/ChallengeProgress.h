// The card that shows how far the child is in a seasonal challenge.
// Not built yet
#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/values/Json.h"

class ChallengeProgress : public Component {
 public:
  void UpdateAndShow(const std::string& family, const Json& progress, bool firstShow) {}
};
