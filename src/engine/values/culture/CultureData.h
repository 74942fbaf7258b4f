// The data of a culture, read from ICU once. Only for Culture's own .cpp files.
#pragma once

#include <unicode/coll.h>
#include <unicode/locid.h>

#include <memory>
#include <string>
#include <vector>

struct CultureData {
  std::string code, decimalSeparator, groupSeparator;
  icu::Locale locale;
  std::unique_ptr<icu::Collator> collator;
  std::vector<std::string> months, shortMonths, weekdays, shortWeekdays;
};
