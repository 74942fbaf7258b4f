#include "games/menu/GamesMenuButton.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "scheduling/today/LearningZoneManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"

COMPONENT(GamesMenuButton)

static std::string GamesLabel() { return FirstToUpper(Culture::Invariant().Lower(Terms::labelGames())); }

// Returns a message that says which of today's exercises must come before the games. It's empty if there are none.
static Task<std::string> DailyWorkLockMessage(Ref<LearningZoneManager> zone) {
  const bool hasXADay = co_await zone->IsXADayEnabled();
  const bool hasNewThisWeek = co_await zone->IsNewThisWeekEnabled();
  const bool hasPowerUp = co_await zone->IsPowerUpEnabled();
  if (hasXADay) {
    const int count = co_await Util::GetNumberOfQuestionsInXADay();
    if (hasPowerUp) co_return Format(Terms::messageMustCompletePUOrXADayFirst(), count);
    if (hasNewThisWeek) co_return Format(Terms::messageMustCompleteNewOrXADayFirst(), count);
    co_return Format(Terms::messageYouMustDoYourXADayFirst(), count);
  }

  if (hasNewThisWeek) co_return Terms::messageMustCompleteNewFirst();
  co_return hasPowerUp ? Terms::messageMustCompletePUFirst() : "";
}

static Task<std::string> SpellingLockMessage(Ref<LearningZoneManager> zone) {
  const bool hasRevision = co_await zone->IsReviseEnabled();
  const bool hasWords = co_await zone->IsWordsEnabled();
  if (hasRevision && hasWords) co_return Terms::messagePleaseLearnWordsOrReviseBeforeGames();
  if (hasRevision) co_return Terms::messagePleaseReviseWordsBeforeGames();
  co_return hasWords ? Terms::messagePleaseLearnWordsBeforeGames() : "";
}

static Task<std::string> MissingWorkMessage(Ref<LearningZoneManager> zone) {
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  return isSpelling ? SpellingLockMessage(zone) : DailyWorkLockMessage(zone);
}

static bool HasDoneAssignmentToday() {
  return CurrentStateManager::ExercisesCompletedTodayIncludeAnyOf(
      {"addedExtra", "addedExtraTest", "customAddedExtra", "customAddedExtraTest"});
}

// Returns the first reason that applies, or an empty one if the games are open.
Task<GamesMenuButton::Lock> GamesMenuButton::FindLockReason() {
  using State = CurrentStateManager;
  if (BuildSettings::Instance->enableGamesAccess || UserManager::NoChildAndNoParent()) co_return {};
  if (State::IsHealthyUsageExceeded()) co_return {Terms::messageHealthyUsageWarning(), "HEALTHYUSAGE"};
  const bool hasStartedPlacement = State::IsAssessmentDone() || State::GetAssessmentData();
  if (!hasStartedPlacement) co_return {Terms::messagePressInitialCalibration()};

  Ref<LearningZoneManager> zone = Navigation()->learnView->object->GetOrAdd<LearningZoneManager>();
  const bool hasAssignment = co_await zone->IsAssignmentEnabled(/*useStoredAssignmentsValue=*/true);
  if (hasAssignment && !HasDoneAssignmentToday()) {
    const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
    co_return {isSpelling ? Terms::messageCompleteTheNextPartOfYourAssignmentFirst()
                          : Terms::messageYouMustDoYourAssignments()};
  }

  const bool hasWorkedToday = State::QuestionsAnsweredAtLeastOnceToday();
  if (!hasWorkedToday) co_return {co_await MissingWorkMessage(zone)};

  const int missingStars = co_await State::StarsRequiredToReachAmberZone();
  if (missingStars < 1) co_return {};
  co_return {Format(Terms::messageNeedPinOrMoreStarsForAmber(), GamesLabel(), missingStars), "AMBERZONE"};
}

Task<void> GamesMenuButton::EnableOrDisableButton() {
  const Lock lock = co_await FindLockReason();
  message = lock.message;
  messageType = lock.type;
  menuButton->SetButtonLockState(!message.empty());
}

Task<void> GamesMenuButton::Load() {
  co_await Refresh();
  loaded = true;
}

Task<void> GamesMenuButton::Refresh() {
  const bool hasGames = !BuildSettings::IsCurrentProduct(Constants::TABLES);
  if (hasGames) co_await EnableOrDisableButton();
  else object->SetActive(false);
}

void GamesMenuButton::GoToGamesMenu() {
  Ref<MainMenuNavigation> menu = Navigation();
  menu->ShowView(menu->gamesView);
  menu->gamesView->object->Get<MainMenuView>()->Load();
  menu->ActivateButtonBackground(activeBackground);
}

void GamesMenuButton::MenuButtonOnClick() {
  if (menuButton->locked) return ExplainLock();
  Ref<MainMenuNavigation> menu = Navigation();
  AnalyticsManager::LogEvent("select_content", "content_type", "Games Button");
  GoToGamesMenu();
  menu->drawer->Hide();
}

// Says why there are no games now. If an adult can unlock them, asks for their PIN.
void GamesMenuButton::ExplainLock() {
  const bool hasNoPin = !UserManager::HasAccount();
  Ref<MainMenuNavigation> menu = Navigation();
  if (messageType == "HEALTHYUSAGE") {
    // Keep the drawer open, because this only unlocks its button.
    menu->pinModalManager->ShowWithLockReason(message, {this, [this] { HealthyUsageUnlocked(); }}, hasNoPin);
    return;
  }

  menu->drawer->Hide();
  // Checking a PIN needs the backend. Offline, a child with too few stars is only told how many are missing.
  const bool canAskAdult = hasNoPin || NetworkManager::Instance->internetIsAvailable;
  if (canAskAdult && messageType == "AMBERZONE") {
    menu->pinModalManager->ShowWithLockReason(message, {this, [this] { GoToGamesMenu(); }}, hasNoPin);
  } else {
    okPopup->ShowPopup({.title = Format(Terms::messageXLocked(), GamesLabel()), .message = message});
  }
}

void GamesMenuButton::HealthyUsageUnlocked() {
  const int64_t today = Days::Today();
  CurrentStateManager::SetJsonProperty(StateKeys::healthyUsageUnlocked, today);
  EnableOrDisableButton();
}
