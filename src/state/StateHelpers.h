// The helpers of Util that need the child's document.
#pragma once

#include <vector>

#include "core/Util.h"

namespace Util {

// The tuning document "XADayThresholds": below which learning age the daily exercise has 5, 6 … questions.
struct XADayThresholds {
  Decimal threshold5ADay = Decimal(6.06), threshold6ADay = Decimal(8.12), threshold7ADay = Decimal(9.66),
          threshold8ADay = Decimal(10.86), threshold9ADay = Decimal(12.32);
  RECORD(threshold5ADay, threshold6ADay, threshold7ADay, threshold8ADay, threshold9ADay)
};

// 5 to 10.
Task<int> GetNumberOfQuestionsInXADay();
std::vector<Constants::Season> GetActiveSeasons();
// Signs in the test user of a development build when nobody is signed in: for scenes that are started directly.
Task<void> DevelopmentInitialisation();

}  // namespace Util
