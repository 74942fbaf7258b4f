// What the child's progress asks of folders above this one. They put their functions here when the app starts; until
// then the answers are harmless.
#pragma once

#include <functional>
#include <string>

#include "data/records/AssessmentData.h"
#include "engine/tasks/Task.h"

namespace HigherServices {

// BadgeManager: how many badges of this family were newly achieved.
inline std::function<Task<int>(std::string badgeType)> UpdateBadgeProgress = [](std::string) {
  return Task<int>::Finished(0);
};
// Counts once a day, when the hour lies from the first up to, but without, the second.
inline std::function<void(std::string badgeType, int hour1, int hour2)> UpdateTimeDependentBadgeProgress =
    [](std::string, int, int) {};

// AssessmentManager
inline std::function<Task<Decimal>(AssessmentData)> CalculateIterationScore = [](AssessmentData) {
  return Task<Decimal>::Finished(Decimal(0));
};

// The coloured reading overlay, when there is one.
inline std::function<void()> ShowColouredOverlay = [] {};

}  // namespace HigherServices
