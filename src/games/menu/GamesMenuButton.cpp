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
  const bool xADay = co_await zone->IsXADayEnabled();
  const bool newThisWeek = co_await zone->IsNewThisWeekEnabled();
  const bool powerUp = co_await zone->IsPowerUpEnabled();
  if (xADay) {
    const int count = co_await Util::GetNumberOfQuestionsInXADay();
    co_return Format(powerUp       ? Terms::messageMustCompletePUOrXADayFirst()
                     : newThisWeek ? Terms::messageMustCompleteNewOrXADayFirst()
                                   : Terms::messageYouMustDoYourXADayFirst(),
                     count);
  }
  co_return newThisWeek ? Terms::messageMustCompleteNewFirst() : powerUp ? Terms::messageMustCompletePUFirst() : "";
}

static Task<std::string> SpellingLockMessage(Ref<LearningZoneManager> zone) {
  const bool revise = co_await zone->IsReviseEnabled();
  const bool words = co_await zone->IsWordsEnabled();
  if (revise && words) co_return Terms::messagePleaseLearnWordsOrReviseBeforeGames();
  if (revise) co_return Terms::messagePleaseReviseWordsBeforeGames();
  co_return words ? Terms::messagePleaseLearnWordsBeforeGames() : "";
}

Task<GamesMenuButton::Lock> GamesMenuButton::FindLockReason() {
  using State = CurrentStateManager;
  if (BuildSettings::Instance->enableGamesAccess || UserManager::NoChildAndNoParent()) co_return {};
  if (State::IsHealthyUsageExceeded()) co_return {Terms::messageHealthyUsageWarning(), "HEALTHYUSAGE"};
  if (!State::IsAssessmentDone() && !State::GetAssessmentData(false))
    co_return {Terms::messagePressInitialCalibration()};

  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  Ref<LearningZoneManager> zone = Navigation()->learnView->object->GetOrAdd<LearningZoneManager>();
  const bool hasAssignment = co_await zone->IsAssignmentEnabled(true);
  if (hasAssignment && !State::ExercisesCompletedTodayIncludeAnyOf(
                           {"addedExtra", "addedExtraTest", "customAddedExtra", "customAddedExtraTest"})) {
    co_return {isSpelling ? Terms::messageCompleteTheNextPartOfYourAssignmentFirst()
                          : Terms::messageYouMustDoYourAssignments()};
  }
  if (!State::QuestionsAnsweredAtLeastOnceToday())
    co_return {co_await (isSpelling ? SpellingLockMessage(zone) : DailyWorkLockMessage(zone))};

  const int missing = co_await State::StarsRequiredToReachAmberZone();
  if (missing < 1) co_return {};
  co_return {Format(Terms::messageNeedPinOrMoreStarsForAmber(), GamesLabel(), missing), "AMBERZONE"};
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
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) object->SetActive(false);
  else co_await EnableOrDisableButton();
}

void GamesMenuButton::GoToGamesMenu() {
  Ref<MainMenuNavigation> menu = Navigation();
  menu->ShowView(menu->gamesView);
  menu->gamesView->object->Get<MainMenuView>()->Load();
  menu->ActivateButtonBackground(activeBackground);
}

void GamesMenuButton::MenuButtonOnClick() {
  Ref<MainMenuNavigation> menu = Navigation();
  if (!menuButton->locked) {
    AnalyticsManager::LogEvent("select_content", "content_type", "Games Button");
    GoToGamesMenu();
    menu->drawer->Hide();
    return;
  }
  const bool hasNoPin = !UserManager::HasAccount();
  // Checking a PIN needs the backend. Offline, the child is only told how many stars are missing.
  const bool canAskAdult = hasNoPin || NetworkManager::Instance->internetIsAvailable;
  if (messageType == "HEALTHYUSAGE") {
    menu->pinModalManager->ShowWithLockReason(message, {this, [this] { HealthyUsageUnlocked(); }}, hasNoPin);
  } else if (canAskAdult && messageType == "AMBERZONE") {
    menu->drawer->Hide();
    menu->pinModalManager->ShowWithLockReason(message, {this, [this] { GoToGamesMenu(); }}, hasNoPin);
  } else {
    menu->drawer->Hide();
    okPopup->ShowPopup({.title = Format(Terms::messageXLocked(), GamesLabel()), .message = message});
  }
}

void GamesMenuButton::HealthyUsageUnlocked() {
  const int64_t today = Days::Today();
  CurrentStateManager::SetJsonProperty(StateKeys::healthyUsageUnlocked, today);
  EnableOrDisableButton();
}
