// Util functions that need the child's document.
#pragma once

#include <vector>

#include "core/Util.h"
#include "engine/values/DateTime.h"

namespace Util {

// Returns how many questions the daily exercise has, from 5 to 10. Also stores this number, for when it can't be
// calculated.
Task<int> GetNumberOfQuestionsInXADay();
DateTime TodayForSeasons();  // or the day that a developer has chosen
std::vector<Constants::Season> GetActiveSeasons();
// Returns the address of the parent dashboard for the child's region, without a trailing slash.
std::string GetParentDashboardUrl();
// In a development build, signs in the first child on this device if nobody is signed in, so that any scene can be
// started directly.
Task<void> DevelopmentInitialisation();

}  // namespace Util
