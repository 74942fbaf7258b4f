#include "badges/parts/BadgeModal.h"

#include "badges/BadgeManager.h"
#include "badges/parts/BadgePages.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Clock.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "state/document/DayAndSeason.h"

COMPONENT(BadgeModal)

void BadgeModal::Start() {
  if (auto menu = object->GetInParents<MainMenuNavigation>()) parentalGate = menu->parentalGate;
}

void BadgeModal::OnDisable() {
  ChoiceModal::OnDisable();
  if (icon) Tweens::StopTweensOf(*icon->object);
}

// --- The message

namespace BadgePages {
namespace {

constexpr char emptyLine[] = "\n \n";

bool IsSummer(const Badge& badge) { return badge.typeTag == "SUMMERCHALLENGE"; }
bool IsChallengeOfThisYear(const Badge& badge) {
  return BadgeManager::IsRunByBackend(badge.typeTag) && badge.EndsIn(YearOf(Clock::Local()));
}

// Returns when the badge was earned. If the child has lost it again, returns the first time; if they never had it, now.
DateTime DateToShow(const Json& entry) {
  auto parse = [](const Json& date) { return ParseDateTime(date.As<std::string>()).value_or(earliestDateTime); };
  if (entry.Has("achieved")) return parse(entry["achieved"]);
  const std::vector<Json> history = EarnedDates(entry);
  return history.empty() ? Clock::Local() : parse(history.front());
}

// Expects an earned badge. The prize is for this year's whole challenge, not for its milestones.
bool CanClaimPrize(const Badge& badge, const Json& entry) {
  // The challenge comes every year, so the badge may have been earned in an earlier one.
  const bool isEarnedThisYear = IsChallengeOfThisYear(badge) && badge.EndsIn(YearOf(DateToShow(entry)));
  const bool isMilestone = entry.Get("milestone", false);
  const DateTime deadline =
      IsSummer(badge) ? Constants::SummerChallengePrizeEndDate() : Constants::SpringChallengePrizeEndDate();
  return isEarnedThisYear && !isMilestone && Clock::Local() < deadline;
}

std::string EarnedMessage(const Badge& badge, const Json& entry) {
  const size_t times = badge.canAchieveMultiple ? EarnedDates(entry).size() : 1;
  const std::string text =
      times > 1 ? Format(TextOf(badge, "AchievedMultiple"), {{"%x", times}}) : TextOf(badge, "Achieved");
  return CanClaimPrize(badge, entry) ? text + emptyLine + Terms::badgeChallengeClaimReward() : text;
}

int RequiredStreakOf(const Badge& challenge) {
  if (IsSummer(challenge)) return 14;
  if (challenge.typeTag == "SPRINGCHALLENGE") return 7;
  return 0;
}

// The task's placeholders are %s for the stars and %t for the days that the child needs. Those of the progress are %p
// for the subject, %e for the stars so far, %s for the stars needed, and %d for the days in a row so far.
std::string UnearnedMessage(const Badge& badge, const Json& entry) {
  const std::string task = TextOf(badge, "Unachieved");
  if (!IsChallengeOfThisYear(badge)) return task;

  const int stars = entry.Get("starsRequired", StarTargetOf(badge));
  const int days = entry.Get("streakRequired", RequiredStreakOf(badge));
  const bool onlyNeedsStars = entry.Get("milestone", false) || days == 0;
  const std::string progress =
      onlyNeedsStars ? Terms::badgeChallengeStarsProgress() : Terms::badgeChallengeStarsAndDaysProgress();
  return Format(task, {{"%s", stars}, {"%t", days}}) + emptyLine +
         Format(progress, {{"%p", TranslatedSubjectName()},
                           {"%e", entry.Get("starsEarned", 0)},
                           {"%s", stars},
                           {"%d", entry.Get("currentStreak", 0)}});
}

std::string Invitation(const Badge& badge) {
  const std::string invitation =
      IsSummer(badge) ? Terms::badgeSummerChallengeUnregistered() : Terms::badgeSpringChallengeUnregistered();
  return Format(invitation, {{"%p", TranslatedSubjectName()}});
}

// There's no invitation to the autumn competition.
bool IsInvited(const Badge& badge, const Json& entry) {
  const bool needsRegistration = !badge.registrationEndDate.empty() && badge.typeTag != "AUTUMNCOMPETITION";
  return needsRegistration && !entry.Get("registered", false);
}

// Grown-ups register children and claim prizes on their dashboard.
bool LeadsToDashboard(const Badge& badge, const Json& entry) {
  return BadgeManager::WasEverEarned(entry) ? CanClaimPrize(badge, entry) : IsInvited(badge, entry);
}

// Fills in the dates and the subject.
std::string FillIn(const std::string& message, const Badge& badge, const Json& entry) {
  const std::string text = Format(message, {{"%d", DateText(DateToShow(entry))}, {"%p", TranslatedSubjectName()}});
  const std::optional<DateTime> end = ParseDateTime(badge.endDate);
  if (!end) return text;
  const DateTime lastDay = *end - std::chrono::days(1);  // the challenge ends at midnight
  return Format(text, {{"%e", DateText(lastDay)}});
}

}  // namespace
}  // namespace BadgePages

std::string BadgeModal::GetBadgeMessage(const Badge& badge, const Json& badgeJson) {
  if (BadgeManager::WasEverEarned(badgeJson)) return BadgePages::EarnedMessage(badge, badgeJson);
  return BadgePages::IsInvited(badge, badgeJson) ? BadgePages::Invitation(badge)
                                                 : BadgePages::UnearnedMessage(badge, badgeJson);
}

// --- The dialog

void BadgeModal::ShowPopup(const Badge& badge, const Json& badgeJson, bool isBadgeRare, bool recentlyAchieved) {
  std::string message = GetBadgeMessage(badge, badgeJson);
  if (message.empty()) message = Terms::badgeAchievedOn();

  primaryButton->object->Parent()->SetActive(BadgePages::LeadsToDashboard(badge, badgeJson));
  ShowPopup({.title = BadgePages::TextOf(badge, "Name"),
             .message = BadgePages::FillIn(message, badge, badgeJson),
             .primaryLabel = Terms::buttonGoToParentDashboard(),
             .icon = badge.key,
             .primaryButtonOnClick = {this, [this] { OpenParentDashboard(); }}});

  const bool isEarned = BadgeManager::WasEverEarned(badgeJson);
  Tweens::StopTweensOf(*icon->object);
  icon->object->SetRotation(0);
  icon->object->SetScale(isEarned ? 0.f : 1.f);
  if (isEarned) PopIconIn(recentlyAchieved);
  icon->object->GetOrAdd<Shine>()->SetEnabled(isBadgeRare && isEarned);
  icon->SetOpacity(isEarned ? 1 : 0.2f);
}

void BadgeModal::PopIconIn(bool spins) {
  constexpr float twoTurns = 720;
  SceneObject& picture = *icon->object;
  TweenSequence(&picture)
      .Wait(0.25f)
      .Append(Tweens::ScaleTo(picture, 1.15f, 0.25f))
      .Append(Tweens::ScaleTo(picture, 1.f, 0.15f));
  if (spins) Tweens::RotateBy(picture, twoTurns, 0.8f);
}

void BadgeModal::OpenParentDashboard() {
  parentalGate->ShowWithLink(Util::GetParentDashboardUrl(), {}, /*promptCreateParentAccountOnQuit=*/true, {},
                             CTAButton::ButtonIcon::None, /*requiredForWebGL=*/false);
}
