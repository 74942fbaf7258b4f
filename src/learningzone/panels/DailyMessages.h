// The wordings of the daily message, each for one occasion. None: it is not the occasion.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

#include "engine/tasks/Task.h"

namespace DailyMessages {

using Message = std::optional<std::string>;

std::string OfPlacement();
Message OfBrokenStreak();
Message OfChallenge();                                             // each kind once a day
Message TakeHandedOver(std::initializer_list<const char*> types);  // by the scene before
Message OfUnusedRewardWorld();
Message OfMissingLearningAge();
Task<std::string> OfTarget(bool friendsAreUnlocked);
std::string WithoutTarget();

}  // namespace DailyMessages
