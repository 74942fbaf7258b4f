#include <algorithm>

#include "badges/BadgeManager.h"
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
  const bool canRegister = UserManager::HasAccount() && State::GetJsonProperty(StateKeys::challengesAreRun, true);
  if (!canRegister) return false;
  const std::string country = State::GetJsonProperty(StateKeys::countryCode);
  const bool isInUK = country == "eng" || country == "wal" || country == "sco" || country == "ni";
  return isInUK && State::UserRegion() != Constants::Region::US;
}

// --- Targets

// Returns true if the child is still under eight on 1 September. These children need fewer stars.
bool YoungerChallengeUser() {
  if (!UserManager::student) return false;
  const std::optional<DateTime> birth = ParseDateTime(UserManager::student->date_of_birth);
  const DateTime firstOfSeptember = MakeDateTime(YearOf(Clock::Local()) - 8, 9, 1);
  return birth && *birth > firstOfSeptember;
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
  if (isJanuary) return {flag("Jan"), flag("Feb")};
  return {flag("Sept"), flag("Oct")};
}

// Returns true until a month after January's challenge. From then on, September's is the current one.
static bool IsJanuaryChallenge() { return Clock::Local() < FinalDateUserShouldBeInGreenZoneJan() + days(30); }

std::pair<std::string, std::string> GetDateAppropriateBackToSchoolUserJsonValue() {
  const auto flags = BackToSchoolFlagNames(IsJanuaryChallenge());
  firstPeriodBackToSchoolUserJsonProperty = flags.first;
  secondPeriodBackToSchoolUserJsonProperty = flags.second;
  return flags;
}

static bool IsNowBetween(DateTime after, DateTime before) { return Clock::Local() > after && Clock::Local() < before; }

// Returns true during the second week if the child didn't reach their target in the first.
static bool MissedFirstBackToSchoolWeek() {
  const std::string flag = GetDateAppropriateBackToSchoolUserJsonValue().first;
  const bool reachedTarget = State::GetJsonProperty(flag, "versioned", false);
  const bool isSecondWeekOfJan =
      IsNowBetween(FirstDateUserShouldBeInGreenZoneJan(), FinalDateUserShouldBeInGreenZoneJan() + days(1));
  const bool isSecondWeekOfSept =
      IsNowBetween(FirstDateUserShouldBeInGreenZoneSept(), FinalDateUserShouldBeInGreenZoneSept() + days(1));
  return !reachedTarget && (isSecondWeekOfJan || isSecondWeekOfSept);
}

// Returns true after the second week if the child didn't reach their target in it.
static bool MissedSecondBackToSchoolWeek() {
  const std::string flag = GetDateAppropriateBackToSchoolUserJsonValue().second;
  const bool reachedTarget = State::GetJsonProperty(flag, "versioned", false);
  const DateTime lastDay =
      IsJanuaryChallenge() ? FinalDateUserShouldBeInGreenZoneJan() : FinalDateUserShouldBeInGreenZoneSept();
  return !reachedTarget && Clock::Local() > lastDay;
}

static bool JoinedTooLateForBackToSchool() {
  const DateTime now = Clock::Local();
  // Without a date, the child counts as having joined today.
  const std::string created = UserManager::student ? UserManager::student->created_at : "";
  const DateTime joined = created.empty() ? StartOfDay(now) : ParseDateTime(created).value_or(earliestDateTime);

  const bool isBeforeEndInSept = now < FinalDateUserShouldBeInGreenZoneSept() + days(1);
  const bool isBeforeEndInJan = now < FinalDateUserShouldBeInGreenZoneJan() + days(1);
  return (isBeforeEndInSept && joined > StartingDateOfSeptBackToSchoolChallenge()) ||
         (isBeforeEndInJan && joined > StartingDateOfJanBackToSchoolChallenge());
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

  // The dates are this year's. If there's an entry before the challenge has started, it's left over from last year.
  const bool isFromLastYear = ParseDateTime(badge.startDate) > Clock::Local();
  const bool isOver = HasPassed(badge.endDate);
  const bool missedRegistration = HasPassed(badge.registrationEndDate) && !entry.Get("registered", false);
  if (isFromLastYear || isOver || missedRegistration) return true;

  if (badge.typeTag == "WINTERCHALLENGE") return !AreBadgePrerequisitesMet(badge, /*ignorePrerequisites=*/true);
  if (badge.typeTag == "BACKTOSCHOOL") return MissedFirstBackToSchoolWeek() || MissedSecondBackToSchoolWeek();
  return false;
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
