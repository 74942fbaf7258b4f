// Functions that the child's progress needs from later layers (see src/README.md). The app sets them when it starts.
// Until then, the defaults do nothing.
#pragma once

#include <functional>
#include <string>

#include "data/records/AssessmentData.h"
#include "engine/tasks/Task.h"

namespace AppHooks {

// Implemented by BadgeManager: updates the badges of this family and returns the number of new ones.
inline std::function<Task<int>(std::string badgeType)> UpdateBadgeProgress = [](std::string) {
  return Task<int>::Finished(0);
};
// Also updates badges, but at most once a day, and only from `hour1` (inclusive) to `hour2` (exclusive).
inline std::function<void(std::string badgeType, int hour1, int hour2)> UpdateTimeDependentBadgeProgress =
    [](std::string, int, int) {};

// Implemented by AssessmentManager
inline std::function<Task<Decimal>(AssessmentData)> CalculateIterationScore = [](AssessmentData) {
  return Task<Decimal>::Finished(Decimal(0));
};

// Shows the coloured reading overlay, if there is one.
inline std::function<void()> ShowColouredOverlay = [] {};

}  // namespace AppHooks
