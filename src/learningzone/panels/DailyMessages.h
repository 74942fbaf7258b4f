// The wording of the daily message, with a function for each occasion. Functions that return a `Message` return null if
// there's nothing to say.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

#include "engine/tasks/Task.h"

namespace DailyMessages {

using Message = std::optional<std::string>;

std::string OfPlacement();
Message OfBrokenStreak();
Message OfChallenge();                                             // returns each kind of message only once a day
Message TakeHandedOver(std::initializer_list<const char*> types);  // takes the message left by the previous scene
Message OfUnusedRewardWorld();
Message OfMissingLearningAge();
Task<std::string> OfTarget(bool friendsAreUnlocked);
std::string WithoutTarget();

}  // namespace DailyMessages
