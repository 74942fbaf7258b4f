#pragma once

#include <string>

#include "engine/values/DateTime.h"

// Returns "Today", "Yesterday", the weekday if it was less than a week ago, or else the date.
std::string DayLabel(DateTime time);
