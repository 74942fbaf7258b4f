#include "badges/BadgeManager.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Clock.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

namespace BadgeManager {

using State = CurrentStateManager;

// Returns a member's name, such as "earlyBirdDayCountMaths".
static std::string DayMemberName(const std::string& badgeType, const char* member) {
  return badgeType + member + FirstToUpper(State::GetProduct());
}

int64_t GetDayWhenBadgeProgressed(const std::string& badgeTypeCamelCase) {
  return State::GetJsonProperty<int64_t>(DayMemberName(badgeTypeCamelCase, "DayProgressed"), productSection);
}

void UpdateDayWhenBadgeProgressed(const std::string& badgeTypeCamelCase) {
  State::SetJsonProperty(DayMemberName(badgeTypeCamelCase, "DayProgressed"), Days::Today(), productSection);
}

void UpdateOneProgressionPerDayBadge(const std::string& badgeTypeCamelCase) {
  const bool hasProgressedToday = GetDayWhenBadgeProgressed(badgeTypeCamelCase) >= Days::Today();
  if (hasProgressedToday) return;
  UpdateDayWhenBadgeProgressed(badgeTypeCamelCase);
  const std::string counter = DayMemberName(badgeTypeCamelCase, "DayCount");
  const int dayCount = State::GetJsonProperty(counter, productSection, 0);
  State::SetJsonProperty(counter, dayCount + 1, productSection);
  UpdateBadgeProgress(Culture::Invariant().Upper(badgeTypeCamelCase));
}

void UpdateTimeDependentBadgeProgress(const std::string& badgeTypeCamelCase, int hour1, int hour2) {
  const int hour = HourOf(Clock::Local());
  if (hour1 <= hour && hour < hour2) UpdateOneProgressionPerDayBadge(badgeTypeCamelCase);
}

}  // namespace BadgeManager
