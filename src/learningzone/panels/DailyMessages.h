// The texts of the daily message, with a function for each occasion. Returns null if it isn't the right occasion.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

#include "engine/tasks/Task.h"

namespace DailyMessages {

using Message = std::optional<std::string>;

std::string OfPlacement();
Message OfBrokenStreak();
Message OfChallenge();                                             // each kind only once a day
Message TakeHandedOver(std::initializer_list<const char*> types);  // a message from the previous scene
Message OfUnusedRewardWorld();
Message OfMissingLearningAge();
Task<std::string> OfTarget(bool friendsAreUnlocked);
std::string WithoutTarget();

}  // namespace DailyMessages
