// What all pages and popups ask about badges and the child's entries.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "badges/Badge.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

namespace BadgePages {

// --- Entries
std::vector<Json> ReadEntries();
inline bool WasEverEarned(const Json& entry) { return entry.Has("achieved") || entry.Has("achievedHistory"); }
std::vector<Json> HistoryOf(const Json& entry);  // the dates; a friend's may come as a list
// Adds the entries of open badges, and takes away those of challenges that are lost.
Task<void> RefreshEntries();
// These have been celebrated. All else that is stored stays as it is now.
void RemoveMarks(const std::vector<Badge>& celebrated);
// Of the first badge that waits for its celebration: empty when the catalogue lacks it, none when none waits.
std::optional<std::string> CategoryToCelebrate(const std::vector<Json>& entries);

// --- The catalogue
const Badge* Find(int32_t badgeId);
std::string TextOf(const Badge& badge, const char* ending);  // "Name", "HowToEarn"
int StarTargetOf(const Badge& challenge);

std::string Subject();  // what this product teaches: "English"
std::string DateText(DateTime date, const std::string& format = "d MMM yyyy");
std::string ProductPicture(const std::string& key);  // "icons/badges/locked3"

}  // namespace BadgePages
