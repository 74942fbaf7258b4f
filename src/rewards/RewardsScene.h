// The rewards that grown-ups promise.
// Not built yet
#pragma once

#include <vector>

#include "engine/values/Json.h"

class RewardsScene {
 public:
  static std::vector<Json> RemoveDuplicateRewards(std::vector<Json> jsonRewardList) { return jsonRewardList; }
};
