#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/helpers/ValueExtensions.h"
#include "engine/values/Log.h"

namespace BadgeManager {

// "--07-01" is that day of every year.
static void SetYearlyDates(Badge& badge) {
  for (std::string* date : {&badge.startDate, &badge.registrationEndDate, &badge.endDate})
    if (date->starts_with("--")) date->replace(0, 1, std::to_string(YearOf(Util::TimeNow())));
}

bool CheckBadgesAreLoaded() {
  if (!badges.empty()) return true;
  const std::string key = Util::GetProduct() + "Badges";
  if (!Assets::Has(Assets::Kind::Text, key)) {
    Log::Warning("{} not loaded.", key);
    return false;
  }
  badges = FromJson<ProductBadges>(Json::Parse(Assets::LoadText(key).text)).badges;
  std::erase_if(badges, [](const Badge& badge) { return badge.id == 0; });  // an empty place of the list
  std::ranges::for_each(badges, SetYearlyDates);
  return !badges.empty();
}

std::vector<Badge> GetFamily(const std::string& badgeType) {
  std::vector<Badge> family;
  for (const Badge& badge : badges)
    if (badge.typeTag == badgeType) family.push_back(badge);
  return family;
}

int GetPercentage(float numerator, float denominator) {
  return denominator > 0 ? ToPercent(numerator / denominator) : 0;
}

}  // namespace BadgeManager
