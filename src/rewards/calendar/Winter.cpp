#include "rewards/calendar/Winter.h"

#include "core/BuildSettings.h"
#include "engine/values/Clock.h"

DateTime Winter::Today() {
  const BuildSettings& settings = *BuildSettings::Instance;
  const DateTime now = Clock::Local();
  if (!settings.enableTestDateForAccessories) return now;
  return MakeDateTime(YearOf(now), settings.testMonthToUseForAccessories, settings.testDayToUseForAccessories);
}

bool Winter::IsDecember() { return MonthOf(Today()) == 12; }

DateTime Winter::EndIn(int year) { return MakeDateTime(year, 3, 31); }
