// Shared helpers for merging achievements and belongings. The rules themselves are in KeptMembers.h.
#pragma once

#include <string_view>

#include "engine/values/Json.h"
#include "state/document/StateKeys.h"

namespace StateKeys {
// When a grown-up last rated the times tables as easy, OK or tricky for the child. This restarts all tables.
inline constexpr StateKey<int64_t> tablesRatedTimestamp{"tablesRatedTimestamp", "tables"};
}  // namespace StateKeys

namespace Achievements {

int64_t StarsSpent(const Json& section);

// The winter calendar's treats never run out.
bool IsWinterTreat(std::string_view thing);

// Mastered tables are locked. This unlocks all tables once the last one has been mastered, or if there would be none
// left to play (TablesProgress.cpp).
void UnlockTablesIfAllMasteredOrLocked(Json tables, bool justMastered);

}  // namespace Achievements
