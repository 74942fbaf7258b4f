#include "rewards/calendar/Winter.h"

#include "state/document/DayAndSeason.h"

bool Winter::IsDecember() { return MonthOf(Util::TodayForSeasons()) == 12; }

DateTime Winter::EndIn(int year) { return MakeDateTime(year, 3, 31); }
