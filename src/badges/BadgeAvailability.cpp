#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Clock.h"
#include "engine/values/Decimal.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

namespace BadgeManager {

using State = CurrentStateManager;

Json EntryOf(const std::vector<Json>& entries, int32_t badgeId) {
  const auto entry = std::ranges::find_if(entries, [=](const Json& each) { return each.Get("id", 0) == badgeId; });
  return entry == entries.end() ? Json() : *entry;
}

static bool HasEarned(int32_t badgeId) {
  return WasEverEarned(EntryOf(State::GetJsonPropertyList(StateKeys::badges), badgeId));
}

XADayBand GetLowerAndUpperXADayThresholdBounds(int xADay) {
  const auto ages = Util::LoadJson<Util::XADayThresholds>("XADayThresholds", BuildSettings::Instance->productId);
  switch (xADay) {
    case 5: return {0, ages.threshold5ADay};
    case 6: return {ages.threshold5ADay, ages.threshold6ADay};
    case 7: return {ages.threshold6ADay, ages.threshold7ADay};
    case 8: return {ages.threshold7ADay, ages.threshold8ADay};
    case 9: return {ages.threshold8ADay, ages.threshold9ADay};
    default: return {ages.threshold9ADay, {}};
  }
}

static bool IsKelvraAgeInXADayBand(int band) {
  auto age = State::GetJsonPropertyAs<std::optional<std::string>>(StateKeys::kelvraAge);
  return age && GetLowerAndUpperXADayThresholdBounds(band).Contains(Decimal::Parse(*age, 0));
}

// Guests can't complete quests, because they have neither friends nor stars from the other apps.
static bool IsClosedToGuest(const Badge& badge) { return badge.category == "quests" && !UserManager::HasAccount(); }

static bool IsOpenToChild(const Badge& badge) {
  const std::string& family = badge.typeTag;
  if (IsClosedToGuest(badge)) return false;
  if (family == "MOVEXADAY") return IsKelvraAgeInXADayBand(badge.valueRequired);
  // This badge needs stars from all four apps, and the main menu doesn't offer the other apps in the US.
  if (family == "ALLROUNDER") return State::UserRegion() != Constants::Region::US;
  if (family == "ROBOTBUILDER") return State::GetJsonProperty(StateKeys::pet).contains("RobotHead");
  if (family == "HUNGRYDONKEYSTARS") return State::IsInEarlyYears();
  if (family == "MATHSEXPLOSIONLEVEL") return !State::IsInEarlyYears();
  if (family == "BACKTOSCHOOL") return IsBackToSchoolOpen();
  if (family == "WINTERCHALLENGE") {
    return std::ranges::count(Util::GetActiveSeasons(), Constants::Season::Christmas) > 0;
  }
  if (IsRunByBackend(family)) return CorrectLocaleForChallenge() && badge.EndsIn(YearOf(Clock::Local()));
  return true;
}

static bool IsBetweenItsDates(const Badge& badge) {
  auto dateOf = [](const std::string& text) { return ParseDateTime(text).value_or(earliestDateTime); };
  const DateTime now = Clock::Local();
  const bool hasStarted = badge.startDate.empty() || now >= dateOf(badge.startDate);
  const bool hasEnded = !badge.endDate.empty() && now > dateOf(badge.endDate);
  return hasStarted && !hasEnded;
}

// Returns true if the child can earn the badge now. The badges that must be earned first are only one of the
// conditions.
bool AreBadgePrerequisitesMet(const Badge& badge, bool ignorePrerequisites) {
  const bool isUnlocked = ignorePrerequisites || std::ranges::all_of(badge.badgePrerequisites, HasEarned);
  const bool isInThisApp = std::ranges::count(badge.productIds, BuildSettings::Instance->productId) > 0;
  return isUnlocked && isInThisApp && IsOpenToChild(badge) && IsBetweenItsDates(badge);
}

// Returns true if the entry should stay although the badge isn't open to the child any more.
static bool KeepsProgress(const Badge& badge, const Json& entry) {
  return entry.Get("progress", 0) > 0 && !IsClosedToGuest(badge);
}

// Makes the child's entries match the badges that are open to them. Only returns true if there are new entries, because
// their progress must then be worked out.
bool CreateRequiredBadgeJsonEntries(const std::vector<Badge>& badgesToCheck) {
  std::vector<Json> entries = State::GetJsonPropertyList(StateKeys::badges);
  bool hasAdded = false;
  bool hasRemoved = false;
  for (const Badge& badge : badgesToCheck) {
    const bool isOpen = AreBadgePrerequisitesMet(badge, /*ignorePrerequisites=*/false);
    const Json entry = EntryOf(entries, badge.id);
    const bool hasEntry = !entry.IsNull();
    if (isOpen && !hasEntry) {
      entries.push_back(Json::Object({{"id", badge.id}, {"progress", 0}}));
      hasAdded = true;
    } else if (!isOpen && hasEntry && !KeepsProgress(badge, entry)) {
      std::erase_if(entries, [&](const Json& candidate) { return candidate.Get("id", 0) == badge.id; });
      hasRemoved = true;
    }
  }
  if (hasAdded || hasRemoved) State::SetJsonProperty(StateKeys::badges, entries);
  return hasAdded;
}

}  // namespace BadgeManager
