// Parts that several pages use to show a week's work.
#pragma once

#include "services/pages/Html.h"
#include "services/pages/Work.h"

namespace Services {

Html WeekChart(const Week& week);                                 // a bar for each day
Html TargetLine(const SubjectWork& work, const char* name);       // "Maths: 38 of 60 stars"
std::string Count(int count, const char* one, const char* more);  // "1 star", "2 stars"
// Returns "38 stars, earned on 3 days" if `days` is "3 days". In a week without stars, only returns "0 stars".
std::string EarnedStars(const Week& week, const std::string& days);

}  // namespace Services
