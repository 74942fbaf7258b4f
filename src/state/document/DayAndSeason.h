// Util functions that need the child's document.
#pragma once

#include <vector>

#include "core/Util.h"
#include "engine/values/DateTime.h"
#include "engine/values/Decimal.h"
#include "engine/values/Members.h"

namespace Util {

// How many questions a child gets each day, from the document "XADayThresholds": 5 if their learning age is below the
// first threshold, 6 if it is below the second one and so on, and 10 from the last threshold on.
struct XADayThresholds {
  Decimal threshold5ADay = Decimal(6.06), threshold6ADay = Decimal(8.12), threshold7ADay = Decimal(9.66);
  Decimal threshold8ADay = Decimal(10.86), threshold9ADay = Decimal(12.32);
  RECORD(threshold5ADay, threshold6ADay, threshold7ADay, threshold8ADay, threshold9ADay)
};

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
