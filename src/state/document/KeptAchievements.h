// What other files need of the rules for achievements and belongings, which are in KeptMembers.h.
#pragma once

#include <string_view>

#include "engine/values/Json.h"
#include "state/document/StateKeys.h"

namespace StateKeys {
// Rating the times tables begins all of them anew.
inline constexpr StateKey<int64_t> tablesRatedTimestamp{"tablesRatedTimestamp", "tables"};
}  // namespace StateKeys

namespace Achievements {

int64_t StarsSpent(const Json& section);

// The winter calendar's treats never run out.
bool IsWinterTreat(std::string_view thing);

// Mastered tables are closed until the last one is mastered, too (TablesProgress.cpp).
void UnlockTablesWhenNoneIsLeft(Json tables, bool justMastered);

}  // namespace Achievements
