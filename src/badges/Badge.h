// A badge as the packaged catalogues describe it. They are made from content/badges.
#pragma once

#include <string>
#include <vector>

#include "engine/values/DateTime.h"
#include "engine/values/Members.h"

struct Badge {
  int32_t id = 0;             // the child's progress is kept by it
  std::string key;            // its picture, and the beginning of its terms: key + "Name"
  std::string typeTag;        // its family: "STREAK"
  int32_t valueRequired = 0;  // what it counts depends on the family
  std::string category;       // the page on which it stands
  std::string trait;          // a term
  bool canAchieveMultiple = false;
  std::vector<int32_t> productIds;
  std::vector<int32_t> badgePrerequisites;              // ids of badges that come first
  std::string startDate, registrationEndDate, endDate;  // empty: always
  bool comesEveryYear = false;                          // then they are those of this year
  bool EndsIn(int year) const { return YearOf(ParseDateTime(endDate).value_or(earliestDateTime)) == year; }
  RECORD(id, key, typeTag, valueRequired, category, trait, canAchieveMultiple, productIds, badgePrerequisites,
         startDate, registrationEndDate, endDate)
};

struct ProductBadges {
  std::vector<Badge> badges;
  RECORD(badges)
};
