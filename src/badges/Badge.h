// A badge from one of the packaged catalogues, which are generated from content/badges.
#pragma once

#include <string>
#include <vector>

#include "engine/values/DateTime.h"
#include "engine/values/Members.h"

struct Badge {
  int32_t id = 0;             // the child's document stores their progress under this ID
  std::string key;            // its picture's name, and the prefix of its translation keys, as in key + "Name"
  std::string typeTag;        // its family, such as "STREAK"
  int32_t valueRequired = 0;  // what this counts depends on the family
  std::string category;       // decides which heading it's listed under
  std::string trait;          // a translation key for what the badge says about the child, such as "dedicated"
  bool canAchieveMultiple = false;
  std::vector<int32_t> productIds;
  std::vector<int32_t> badgePrerequisites;              // IDs of the badges that must be earned first
  std::string startDate, registrationEndDate, endDate;  // if empty, there's no limit
  bool comesEveryYear = false;                          // if true, the dates are moved to this year
  bool EndsIn(int year) const { return YearOf(ParseDateTime(endDate).value_or(earliestDateTime)) == year; }
  RECORD(id, key, typeTag, valueRequired, category, trait, canAchieveMultiple, productIds, badgePrerequisites,
         startDate, registrationEndDate, endDate)
};

struct ProductBadges {
  std::vector<Badge> badges;
  RECORD(badges)
};
