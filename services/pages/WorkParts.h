// Parts that several pages use to show a week's work.
#pragma once

#include "services/pages/Html.h"
#include "services/pages/Work.h"

namespace Services {

Html WeekChart(const Week& week);                                 // a bar for each day
Html TargetLine(const SubjectWork& work, const char* name);       // "Maths: 38 of 60 stars"
std::string Count(int count, const char* one, const char* more);  // "1 star", "2 stars"

}  // namespace Services
