// How the families of badges are measured. The updates alone use this.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "badges/Badge.h"
#include "data/records/Concept.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

// What has to be asked elsewhere, once, before a family can be judged.
struct BadgeFacts {
  int streak = 0;                                // the child's days in a row
  std::map<int32_t, int32_t> questionsOfTables;  // the last question's number, by times table
  std::vector<Concept> concepts;                 // of the child's country, for the x-a-day badges
};
Task<BadgeFacts> FindBadgeFacts(std::string badgeType, std::vector<Badge> family);

// One look at all badges of a family. Nothing waits in here, so nothing else can change the entries meanwhile.
struct BadgePass {
  const std::vector<Badge>& family;
  const BadgeFacts& facts;
  std::vector<Json> entries;  // of all badges
  std::string now;            // "2026-03-10 15:00:00"
  std::string today;          // "2026-03-10"
  int weekday = 0;            // 0 is Sunday
  int newlyAchieved = 0;

  Json EntryOf(int32_t badgeId) const;  // null when there is none
};

// Writes the entry's progress, and says whether the badge is earned now.
using BadgeRule = bool (*)(const Badge& badge, Json entry, BadgePass& pass);
BadgeRule RuleOf(const std::string& badgeType);  // null for an unknown family

// Most families: earned when a number reaches the badge's.
using BadgeMeasure = int (*)();
BadgeMeasure MeasureOf(const std::string& badgeType);  // null for families with a rule of their own
bool ReachThreshold(Json entry, int measure, int threshold);
