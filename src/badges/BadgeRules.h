// Defines how the progress of each badge family is measured. Only the updates use this.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "badges/Badge.h"
#include "data/records/Concept.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

// Data that is loaded once before a family is checked. Members that the family doesn't need stay empty.
struct BadgeFacts {
  int streak = 0;                                  // how many days in a row the child has worked
  std::map<int32_t, int32_t> lastQuestionByTable;  // the highest question number of each times table
  std::vector<Concept> concepts;                   // all concepts of the child's country
};
Task<BadgeFacts> FindBadgeFacts(std::string badgeType, std::vector<Badge> family);

// The data for checking all badges of a family once. A check never waits, so nothing else can change the entries in the
// meantime.
struct BadgeUpdate {
  const std::vector<Badge>& family;
  const BadgeFacts& facts;
  std::vector<Json> entries;  // of all badges, not only this family's
  std::string now;            // "2026-03-10 15:00:00"
  std::string today;          // "2026-03-10"
  int weekday = 0;            // 0 is Sunday
  int newlyAchieved = 0;

  Json EntryOf(int32_t badgeId) const;  // null if there's no entry
};

// Updates the entry's progress, and returns true if the badge has just been earned.
using BadgeRule = bool (*)(const Badge& badge, Json entry, BadgeUpdate& update);
BadgeRule RuleOf(const std::string& badgeType);  // null for an unknown family

// Most families count something. Their badges are earned when that number reaches the badge's `valueRequired`.
using BadgeMeasure = int (*)();
BadgeMeasure MeasureOf(const std::string& badgeType);  // null for families with a rule of their own
bool UpdateThresholdProgress(Json entry, int measure, int threshold);
