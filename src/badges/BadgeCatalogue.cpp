#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/helpers/ValueExtensions.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"

namespace BadgeManager {

// Moves yearly dates to this year. "--07-01" means that day of every year.
static void MoveYearlyDatesToThisYear(Badge& badge) {
  const std::string year = std::to_string(YearOf(Clock::Local()));
  for (std::string* date : {&badge.startDate, &badge.registrationEndDate, &badge.endDate}) {
    if (date->starts_with("--")) {
      badge.comesEveryYear = true;
      date->replace(0, 1, year);  // "--07-01" becomes "2026-07-01"
    } else if (badge.comesEveryYear && !date->empty()) {
      date->replace(0, 4, year);  // an earlier call may have set last year
    }
  }
}

static bool LoadBadges() {
  const std::string key = Util::GetProduct() + "Badges";
  if (!Assets::Has(Assets::Kind::Text, key)) {
    Log::Warning("{} not loaded.", key);
    return false;
  }
  badges = FromJson<ProductBadges>(Json::Parse(Assets::LoadText(key).text)).badges;
  std::erase_if(badges, [](const Badge& badge) { return badge.id == 0; });  // skip empty entries
  return !badges.empty();
}

// Loads the badges on first use. Updates the yearly dates each time, because the app may stay open over New Year.
bool CheckBadgesAreLoaded() {
  if (badges.empty()) {
    const bool isLoaded = LoadBadges();
    if (!isLoaded) return false;
  }
  for (Badge& badge : badges) MoveYearlyDatesToThisYear(badge);
  return true;
}

std::vector<Badge> GetBadgesOfType(const std::string& badgeType) {
  std::vector<Badge> family;
  for (const Badge& badge : badges)
    if (badge.typeTag == badgeType) family.push_back(badge);
  return family;
}

int GetPercentage(float numerator, float denominator) {
  return denominator > 0 ? ToPercent(numerator / denominator) : 0;
}

}  // namespace BadgeManager
