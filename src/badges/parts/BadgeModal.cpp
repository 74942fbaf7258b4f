#include "badges/parts/BadgeModal.h"

#include "badges/BadgeManager.h"
#include "badges/parts/BadgePages.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Clock.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"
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

struct Message {
  std::string text;
  bool leadsToDashboard = false;
};

constexpr char emptyLine[] = "\n \n";

bool IsSummer(const Badge& badge) { return badge.typeTag == "SUMMERCHALLENGE"; }
bool IsChallengeOfThisYear(const Badge& badge) {
  return BadgeManager::IsRunByBackend(badge.typeTag) && badge.EndsIn(YearOf(Clock::Local()));
}

DateTime FirstKnownDate(const Json& entry) {
  const std::vector<Json> history = EarnedDates(entry);
  if (!entry.Has("achieved") && history.empty()) return Clock::Local();
  const Json date = entry.Has("achieved") ? entry["achieved"] : history.front();
  return ParseDateTime(date.As<std::string>()).value_or(earliestDateTime);
}

Message EarnedMessage(const Badge& badge, const Json& entry) {
  const size_t times = badge.canAchieveMultiple ? EarnedDates(entry).size() : 1;
  const std::string text =
      times > 1 ? Format(TextOf(badge, "AchievedMultiple"), {{"%x", times}}) : TextOf(badge, "Achieved");
  const DateTime prizeEnd =
      IsSummer(badge) ? Constants::SummerChallengePrizeEndDate() : Constants::SpringChallengePrizeEndDate();
  const bool isNew = IsChallengeOfThisYear(badge) && badge.EndsIn(YearOf(FirstKnownDate(entry)));
  if (!isNew || entry.Get("milestone", false) || Clock::Local() >= prizeEnd) return {text};
  return {text + emptyLine + Terms::badgeChallengeClaimReward(), true};
}

Message UnearnedMessage(const Badge& badge, const Json& entry) {
  const std::string task = TextOf(badge, "Unachieved");
  if (!IsChallengeOfThisYear(badge)) return {task};
  const int stars = entry.Get("starsRequired", StarTargetOf(badge));
  const int days = entry.Get("streakRequired", IsSummer(badge) ? 14 : badge.typeTag == "SPRINGCHALLENGE" ? 7 : 0);
  const bool onlyStars = entry.Get("milestone", false) || days == 0;
  return {Format(task, {{"%s", stars}, {"%t", days}}) + emptyLine +
          Format(onlyStars ? Terms::badgeChallengeStarsProgress() : Terms::badgeChallengeStarsAndDaysProgress(),
                 {{"%p", TranslatedSubjectName()},
                  {"%e", entry.Get("starsEarned", 0)},
                  {"%s", stars},
                  {"%d", entry.Get("currentStreak", 0)}})};
}

Message MessageOf(const Badge& badge, const Json& entry) {
  if (WasEverEarned(entry)) return EarnedMessage(badge, entry);
  if (badge.registrationEndDate.empty() || badge.typeTag == "AUTUMNCOMPETITION" || entry.Get("registered", false))
    return UnearnedMessage(badge, entry);
  const std::string invitation =
      IsSummer(badge) ? Terms::badgeSummerChallengeUnregistered() : Terms::badgeSpringChallengeUnregistered();
  return {Format(invitation, {{"%p", TranslatedSubjectName()}}), true};
}

}  // namespace
}  // namespace BadgePages

std::string BadgeModal::GetBadgeMessage(const Badge& badge, const Json& badgeJson) {
  const BadgePages::Message message = BadgePages::MessageOf(badge, badgeJson);
  primaryButton->object->Parent()->SetActive(message.leadsToDashboard);
  return message.text;
}

// --- The dialog

void BadgeModal::ShowPopup(const Badge& badge, const Json& badgeJson, bool isBadgeRare, bool recentlyAchieved) {
  std::string message = GetBadgeMessage(badge, badgeJson);
  if (message.empty()) message = Terms::badgeAchievedOn();
  message = Format(message, {{"%d", BadgePages::DateText(BadgePages::FirstKnownDate(badgeJson))},
                             {"%p", BadgePages::TranslatedSubjectName()}});
  if (auto end = ParseDateTime(badge.endDate))
    message = Format(message, {{"%e", BadgePages::DateText(*end - std::chrono::days(1))}});

  ShowPopup({.title = BadgePages::TextOf(badge, "Name"),
             .message = message,
             .primaryLabel = Terms::buttonGoToParentDashboard(),
             .icon = badge.key,
             .primaryButtonOnClick = {this, [this] { OpenParentDashboard(); }}});

  const bool isEarned = BadgePages::WasEverEarned(badgeJson);
  Tweens::StopTweensOf(*icon->object);
  icon->object->SetRotation(0);
  icon->object->SetScale(isEarned ? 0.f : 1.f);
  if (isEarned) PopIconIn(recentlyAchieved);
  icon->object->GetOrAdd<Shine>()->SetEnabled(isBadgeRare && isEarned);
  icon->SetOpacity(isEarned ? 1 : 0.2f);
}

void BadgeModal::PopIconIn(bool spins) {
  SceneObject& picture = *icon->object;
  TweenSequence(&picture)
      .Wait(0.25f)
      .Append(Tweens::ScaleTo(picture, 1.15f, 0.25f))
      .Append(Tweens::ScaleTo(picture, 1.f, 0.15f));
  if (spins) Tweens::RotateBy(picture, 720, 0.8f);
}

void BadgeModal::OpenParentDashboard() {
  parentalGate->ShowWithLink(Util::GetParentDashboardUrl(), {}, true, {}, CTAButton::ButtonIcon::None, false);
}
