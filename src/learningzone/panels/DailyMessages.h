// The wording of the daily message, with a function for each occasion. Functions that return a `Message` return null if
// there's nothing to say.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

#include "engine/tasks/Task.h"

namespace DailyMessages {

using Message = std::optional<std::string>;

std::string PlacementMessage();
Message MissedDayMessage();
Message TakeChallengeMessage();  // returns each kind of message only once a day
// Takes the message that the previous scene has left, if it is of one of these types.
Message TakeMessageFromLastScene(std::initializer_list<const char*> types);
Message UnusedRewardWorldMessage();
Message MissingLearningAgeMessage();
Task<std::string> TargetMessage(bool friendsAreUnlocked);
std::string NoTargetMessage();

}  // namespace DailyMessages
