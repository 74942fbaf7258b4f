#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

namespace BadgeManager {

using State = CurrentStateManager;
using std::chrono::days;

bool IsRunByBackend(const std::string& badgeType) {
  return badgeType == "SPRINGCHALLENGE" || badgeType == "SUMMERCHALLENGE" || badgeType == "AUTUMNCOMPETITION";
}

bool CorrectLocaleForChallenge() {
  // Don't promise a prize to a child who can't take part. Guests can't register, and nobody can while the backend isn't
  // running any challenges.
  if (!UserManager::HasAccount() || !State::GetJsonProperty(StateKeys::challengesAreRun, true)) return false;
  const std::string country = State::GetJsonProperty(StateKeys::countryCode);
  return State::UserRegion() != Constants::Region::US &&
         (country == "eng" || country == "wal" || country == "sco" || country == "ni");
}

// --- Targets

bool YoungerChallengeUser() {
  const auto birth = UserManager::student ? ParseDateTime(UserManager::student->date_of_birth) : std::nullopt;
  return birth && *birth > MakeDateTime(YearOf(Clock::Local()) - 8, 9, 1);
}

int StarsRequiredForSpringChallenge() {
  return YoungerChallengeUser() ? reducedStarsRequiredForSpringChallenge : starsRequiredForSpringChallenge;
}

int StarsRequiredForSummerChallenge() {
  return YoungerChallengeUser() ? reducedStarsRequiredForSummerChallenge : starsRequiredForSummerChallenge;
}

// --- Back to school

std::pair<std::string, std::string> BackToSchoolFlagNames(bool isJanuary) {
  auto flag = [](const char* month) { return fmt::format("backToSchool{}{}Earned", month, YearOf(Clock::Local())); };
  return {flag(isJanuary ? "Jan" : "Sept"), flag(isJanuary ? "Feb" : "Oct")};
}

static bool IsJanuaryChallenge() { return Clock::Local() < FinalDateUserShouldBeInGreenZoneJan() + days(30); }

std::pair<std::string, std::string> GetDateAppropriateBackToSchoolUserJsonValue() {
  const auto flags = BackToSchoolFlagNames(IsJanuaryChallenge());
  std::tie(firstPeriodBackToSchoolUserJsonProperty, secondPeriodBackToSchoolUserJsonProperty) = flags;
  return flags;
}

static bool IsNowBetween(DateTime after, DateTime before) { return Clock::Local() > after && Clock::Local() < before; }

static bool MissedFirstBackToSchoolWeek() {
  if (State::GetJsonProperty(GetDateAppropriateBackToSchoolUserJsonValue().first, "versioned", false)) return false;
  return IsNowBetween(FirstDateUserShouldBeInGreenZoneJan(), FinalDateUserShouldBeInGreenZoneJan() + days(1)) ||
         IsNowBetween(FirstDateUserShouldBeInGreenZoneSept(), FinalDateUserShouldBeInGreenZoneSept() + days(1));
}

static bool MissedSecondBackToSchoolWeek() {
  if (State::GetJsonProperty(GetDateAppropriateBackToSchoolUserJsonValue().second, "versioned", false)) return false;
  return Clock::Local() >
         (IsJanuaryChallenge() ? FinalDateUserShouldBeInGreenZoneJan() : FinalDateUserShouldBeInGreenZoneSept());
}

static bool JoinedTooLateForBackToSchool() {
  const DateTime now = Clock::Local();
  const std::string created = UserManager::student ? UserManager::student->created_at : "";
  const DateTime joined = created.empty() ? StartOfDay(now) : ParseDateTime(created).value_or(earliestDateTime);
  return (joined > StartingDateOfSeptBackToSchoolChallenge() &&
          now < FinalDateUserShouldBeInGreenZoneSept() + days(1)) ||
         (joined > StartingDateOfJanBackToSchoolChallenge() && now < FinalDateUserShouldBeInGreenZoneJan() + days(1));
}

bool IsBackToSchoolOpen() {
  return State::UserRegion() != Constants::Region::US && !JoinedTooLateForBackToSchool() &&
         !MissedFirstBackToSchoolWeek();
}

// --- Challenges that are over

static bool HasPassed(const std::string& date) {
  return !date.empty() && ParseDateTime(date).value_or(earliestDateTime) < Clock::Local();
}

static bool IsEntryObsolete(const Badge& badge, const Json& entry) {
  if (entry.Has("achieved")) return false;
  if (ParseDateTime(badge.startDate) > Clock::Local()) return true;  // the entry is from last year's challenge
  if (HasPassed(badge.endDate) || (HasPassed(badge.registrationEndDate) && !entry.Get("registered", false)))
    return true;
  if (badge.typeTag == "WINTERCHALLENGE") return !AreBadgePrerequisitesMet(badge, true);
  return badge.typeTag == "BACKTOSCHOOL" && (MissedFirstBackToSchoolWeek() || MissedSecondBackToSchoolWeek());
}

void RemoveRequiredBadgeEntries(const std::vector<Badge>& badgesToCheck) {
  auto entries = State::GetJsonPropertyList(StateKeys::badges);
  const size_t removed = std::erase_if(entries, [&](const Json& entry) {
    auto badge = std::ranges::find(badgesToCheck, entry.Get("id", 0), &Badge::id);
    return badge != badgesToCheck.end() && IsEntryObsolete(*badge, entry);
  });
  if (removed > 0) State::SetJsonProperty(StateKeys::badges, entries);
}

// For a challenge that this product doesn't have, GetBadgesOfType returns an empty list, so nothing is removed.
Task<void> RemoveAllRequiredBadgeEntries() {
  if (!CheckBadgesAreLoaded()) co_return;
  for (const char* family :
       {"SPRINGCHALLENGE", "WINTERCHALLENGE", "AUTUMNCOMPETITION", "SUMMERCHALLENGE", "BACKTOSCHOOL"})
    RemoveRequiredBadgeEntries(GetBadgesOfType(family));
}

}  // namespace BadgeManager
