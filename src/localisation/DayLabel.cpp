#include "localisation/DayLabel.h"

#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"

std::string DayLabel(DateTime time) {
  using std::chrono::days;
  const DateTime today = StartOfDay(Clock::Local());
  const DateTime yesterday = today - days(1);
  const DateTime sixDaysAgo = today - days(6);  // seven days ago was the same weekday as today
  const Culture& culture = ILocalizationManager::CurrentCulture();

  if (time >= today) return Terms::labelToday();
  if (time >= yesterday) return Terms::labelYesterday();
  if (time >= sixDaysAgo) return culture.FormatDate(time, "dddd");
  return culture.FormatDateInLocaleOrder(time, "d MMM yyyy");
}
