// The helpers of Util that need the child's document.
#pragma once

#include <vector>

#include "core/Util.h"

namespace Util {

// 5 to 10.
Task<int> GetNumberOfQuestionsInXADay();
std::vector<Constants::Season> GetActiveSeasons();
// The parents' dashboard for the child's region, without a slash at its end: GetParentDashboardUrl() + "/login"
std::string GetParentDashboardUrl();
// Signs in the test user of a development build when nobody is signed in: for scenes that are started directly.
Task<void> DevelopmentInitialisation();

}  // namespace Util
