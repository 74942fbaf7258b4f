// Helpers for all badge pages and pop-ups.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "badges/Badge.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

namespace BadgePages {

// --- Entries
std::vector<Json> ReadBadgeEntries();
// Returns the dates on which the badge was earned. In a friend's entry, they may be a list instead of an object.
std::vector<Json> EarnedDates(const Json& entry);
// Adds entries for open badges, and removes those of challenges that the child can no longer complete.
Task<void> UpdateBadgeEntries();
// Records that these badges have been celebrated, by removing "recentlyAchieved" from their entries.
void ClearRecentlyAchieved(const std::vector<Badge>& celebrated);
// Returns the category of the first badge that hasn't been celebrated yet, or null if there's none. If the catalogue no
// longer has that badge, returns an empty string.
std::optional<std::string> CategoryToCelebrate(const std::vector<Json>& entries);

// --- The catalogue
const Badge* Find(int32_t badgeId);
std::string TextOf(const Badge& badge, const char* keySuffix);  // `keySuffix` says which text: "Name", "HowToEarn"…
int StarTargetOf(const Badge& challenge);

std::string TranslatedSubjectName();  // returns what this product teaches, such as "English"
std::string DateText(DateTime date, const std::string& format = "d MMM yyyy");
std::string ProductPictureKey(const std::string& key);  // returns a key such as "icons/badges/locked3"

}  // namespace BadgePages
