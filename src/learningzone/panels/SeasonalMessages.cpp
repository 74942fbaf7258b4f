// Shows messages about the spring and summer challenges, each once a season, and updates the back-to-school quest.
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "flow/menu/MainMenuNavigation.h"
#include "learningzone/LearningZone.h"
#include "learningzone/panels/ChallengeSeason.h"
#include "localisation/Terms.h"
#include "settings/Settings.h"
#include "state/UserManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/StreakSaverManager.h"

// Returns a name such as "summerChallenge2026Icon".
static std::string KeyForThisYear(const ChallengeSeason& season, const char* suffix) {
  return fmt::format("{}Challenge{}{}", season.word, YearOf(Clock::Local()), suffix);
}

static bool WasShown(const std::string& key) {
  return CurrentStateManager::GetJsonProperty(key, productSection, false);
}

Task<void> LearningZone::ShowSeasonalChallengeMessage() {
  co_await Until([this] { return CanShowMessages(); });
  const ChallengeSeason season = ChallengeSeason::Nearest();
  const DateTime now = Clock::Local();
  const bool isRunning = now >= season.start && now < season.end;
  if (!ChallengeSeason::AreMessagesEnabled() || !initialData->data || !isRunning) co_return;

  const Json progress = initialData->data->badge_progress[season.family];
  const bool isCompleted = progress.Get("completed", false);
  const bool canRegister = now < season.registrationEnd && !progress.Get("registered", false);
  if (isCompleted) ShowChallengeCompleted(season);
  else if (canRegister) InviteToChallenge(season);
}

void LearningZone::ShowChallengeCompleted(const ChallengeSeason& season) {
  const std::string key = KeyForThisYear(season, "CompletionShown");
  if (WasShown(key)) return;
  auto openBadges = [this] {
    BadgeManager::badgeCategoryToShow = "challenges";
    object->GetInParents<MainMenuNavigation>()->badgesMenuButton->Press();
  };
  noticeModal->ShowPopup({.title = season.Term("titleCongrats", "ChallengeCompleted"),
                          .message = Terms::messageVisitParentDashboardToClaim(),
                          .primaryLabel = Terms::labelSeeVirtualBadge(),
                          .icon = KeyForThisYear(season, "Icon"),
                          .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                          .primaryButtonOnClick = {this, openBadges}});
  CurrentStateManager::SetJsonProperty(key, true, productSection);
}

// Doesn't invite the child while a streak saver is saving their streak. The dialog about the streak leads to an
// exercise, so the child would miss the invitation.
void LearningZone::InviteToChallenge(const ChallengeSeason& season) {
  const std::string key = KeyForThisYear(season, "RegistrationShown");
  if (WasShown(key) || StreakSaverManager::SavingStreak()) return;

  const bool hasParent = !UserManager::NoParent();
  auto goOn = [this, hasParent] {
    if (hasParent) OpenChallengeRegistration();
    else OpenParentDetails();
  };
  choiceModal->ShowPopup(
      {.title = season.Term("title", "ChallengeStarted"),
       .message = hasParent ? Terms::messageEarnRealLifeRewards() : Terms::messageLinkParentForChallenge(),
       .primaryLabel = hasParent ? Terms::labelRegisterForChallenge() : Terms::buttonGoToParentDetails(),
       .secondaryLabel = Terms::labelMaybeLater(),
       .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
       .primaryButtonOnClick = {this, goOn}});
  CurrentStateManager::SetJsonProperty(key, true, productSection);
}

void LearningZone::OpenChallengeRegistration() {
  parentalGate->ShowWithLink(Util::GetParentDashboardUrl(), Terms::messageEnterNumbersToRegister(),
                             /*promptCreateParentAccountOnQuit=*/true, {}, CTAButton::ButtonIcon::None);
}

void LearningZone::OpenParentDetails() {
  const auto menu = object->GetInParents<MainMenuNavigation>();
  if (auto settings = menu->settingsView->object->GetInSubtree<Settings>(true))
    settings->startingTabOverride = settings->parentDetailsButton;
  menu->OpenSettings();
}

// --- Back to school

// Returns the stars earned from `first` to `last`, in Unix seconds.
static int StarsEarnedBetween(int64_t first, int64_t last) {
  int stars = 0;
  for (const Json& day : CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek)) {
    const int64_t time = day.Get<int64_t>("unixTimestamp", 0);
    if (time >= first && time <= last) stars += day.Get("points", 0);
  }
  return stars;
}

namespace {
struct QuestDates {
  DateTime start, firstWeekEnd, secondWeekEnd;
};
}  // namespace

static QuestDates DatesOfQuest(bool isJanuary) {
  using namespace BadgeManager;
  if (isJanuary) {
    return {StartingDateOfJanBackToSchoolChallenge(), FirstDateUserShouldBeInGreenZoneJan(),
            FinalDateUserShouldBeInGreenZoneJan()};
  }
  return {StartingDateOfSeptBackToSchoolChallenge(), FirstDateUserShouldBeInGreenZoneSept(),
          FinalDateUserShouldBeInGreenZoneSept()};
}

// The quest has two weeks. In each of them, the child has to reach the weekly target.
Task<void> LearningZone::CheckBackToSchoolQuestProgress(std::string monthOfBTSBadge) {
  const int target = co_await CurrentStateManager::GetTargetStars();
  const bool isJanuary = monthOfBTSBadge == "january";  // or else September
  const QuestDates quest = DatesOfQuest(isJanuary);
  const int64_t firstWeekEnd = ToUnixSeconds(quest.firstWeekEnd);
  const int firstWeekStars = StarsEarnedBetween(ToUnixSeconds(quest.start), firstWeekEnd);
  const int secondWeekStars = StarsEarnedBetween(firstWeekEnd + 1, ToUnixSeconds(quest.secondWeekEnd));

  const auto [firstWeekFlag, secondWeekFlag] = BadgeManager::BackToSchoolFlagNames(isJanuary);
  if (firstWeekStars >= target) CurrentStateManager::SetJsonProperty(firstWeekFlag, true, productSection);
  if (secondWeekStars >= target) CurrentStateManager::SetJsonProperty(secondWeekFlag, true, productSection);
  co_await BadgeManager::UpdateBadgeProgress("BACKTOSCHOOL");
}
