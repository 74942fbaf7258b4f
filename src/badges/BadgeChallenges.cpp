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

static bool IsInUK() {
  const std::string country = State::GetJsonProperty(StateKeys::countryCode);
  const bool isUKCountry = country == "eng" || country == "wal" || country == "sco" || country == "ni";
  return isUKCountry && State::UserRegion() != Constants::Region::US;
}

// The right country isn't enough, because we mustn't promise a prize to a child who can't take part. Guests can't
// register, and nobody can while the backend isn't running any challenges.
bool CorrectLocaleForChallenge() {
  const bool canRegister = UserManager::HasAccount() && State::GetJsonProperty(StateKeys::challengesAreRun, true);
  return canRegister && IsInUK();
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

namespace {

struct BackToSchoolDates {
  DateTime start, secondWeek, end;

  static BackToSchoolDates January() {
    return {.start = StartingDateOfJanBackToSchoolChallenge(),
            .secondWeek = FirstDateUserShouldBeInGreenZoneJan(),
            .end = FinalDateUserShouldBeInGreenZoneJan()};
  }
  static BackToSchoolDates September() {
    return {.start = StartingDateOfSeptBackToSchoolChallenge(),
            .secondWeek = FirstDateUserShouldBeInGreenZoneSept(),
            .end = FinalDateUserShouldBeInGreenZoneSept()};
  }

  bool IsOver() const { return Clock::Local() >= end + days(1); }  // the last day begins at `end`
  bool IsInSecondWeek() const { return Clock::Local() > secondWeek && !IsOver(); }
};

// Returns true until a month after January's challenge. From then on, September's is the current one.
bool IsJanuaryChallenge() { return Clock::Local() < BackToSchoolDates::January().end + days(30); }

bool ReachedTarget(const std::string& weekFlag) { return State::GetJsonProperty(weekFlag, productSection, false); }

}  // namespace

std::pair<std::string, std::string> GetDateAppropriateBackToSchoolUserJsonValue() {
  const auto flags = BackToSchoolFlagNames(IsJanuaryChallenge());
  firstPeriodBackToSchoolUserJsonProperty = flags.first;
  secondPeriodBackToSchoolUserJsonProperty = flags.second;
  return flags;
}

// Returns true during the second week if the child didn't reach their target in the first.
static bool MissedFirstBackToSchoolWeek() {
  const auto [firstWeek, secondWeek] = BackToSchoolFlagNames(IsJanuaryChallenge());
  const bool isInSecondWeek =
      BackToSchoolDates::January().IsInSecondWeek() || BackToSchoolDates::September().IsInSecondWeek();
  return isInSecondWeek && !ReachedTarget(firstWeek);
}

// Returns true after the second week if the child didn't reach their target in it. The stars of the last day still
// count: if the child gets enough, BadgeProgress.cpp adds the badge's entry again.
static bool MissedSecondBackToSchoolWeek() {
  const auto [firstWeek, secondWeek] = BackToSchoolFlagNames(IsJanuaryChallenge());
  const DateTime end = IsJanuaryChallenge() ? BackToSchoolDates::January().end : BackToSchoolDates::September().end;
  return Clock::Local() > end && !ReachedTarget(secondWeek);
}

DateTime DateJoined() {
  const std::string created = UserManager::student ? UserManager::student->created_at : "";
  if (created.empty()) return StartOfDay(Clock::Local());
  return ParseDateTime(created).value_or(earliestDateTime);
}

static bool JoinedTooLateForBackToSchool() {
  const DateTime joined = DateJoined();
  auto isTooLateFor = [&](const BackToSchoolDates& dates) { return !dates.IsOver() && joined > dates.start; };
  return isTooLateFor(BackToSchoolDates::September()) || isTooLateFor(BackToSchoolDates::January());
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

// Despite the name, only removes obsolete entries.
void RemoveRequiredBadgeEntries(const std::vector<Badge>& badgesToCheck) {
  auto entries = State::GetJsonPropertyList(StateKeys::badges);
  const size_t removed = std::erase_if(entries, [&](const Json& entry) {
    auto badge = std::ranges::find(badgesToCheck, entry.Get("id", 0), &Badge::id);
    return badge != badgesToCheck.end() && IsEntryObsolete(*badge, entry);
  });
  if (removed > 0) State::SetJsonProperty(StateKeys::badges, entries);
}

// Does the same for all challenges. For one that this product doesn't have, GetBadgesOfType returns an empty list, so
// nothing is removed.
Task<void> RemoveAllRequiredBadgeEntries() {
  if (!CheckBadgesAreLoaded()) co_return;
  for (const char* family :
       {"SPRINGCHALLENGE", "WINTERCHALLENGE", "AUTUMNCOMPETITION", "SUMMERCHALLENGE", "BACKTOSCHOOL"})
    RemoveRequiredBadgeEntries(GetBadgesOfType(family));
}

}  // namespace BadgeManager
