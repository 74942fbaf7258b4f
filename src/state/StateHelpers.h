// The helpers of Util that need the child's document.
#pragma once

#include <vector>

#include "core/Util.h"

namespace Util {

// 5 to 10.
Task<int> GetNumberOfQuestionsInXADay();
std::vector<Constants::Season> GetActiveSeasons();
// Signs in the test user of a development build when nobody is signed in: for scenes that are started directly.
Task<void> DevelopmentInitialisation();

}  // namespace Util
