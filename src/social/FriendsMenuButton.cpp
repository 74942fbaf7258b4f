#include "social/FriendsMenuButton.h"

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "core/helpers/StringExtensions.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "flow/FlowConnections.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "social/MyFriends.h"
#include "social/MyFriendsInitialData.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(FriendsMenuButton)

void FriendsMenuButton::Awake() {
  object->Get<Button>()->onClick.Add(this, [this] { MenuButtonOnClick(); });
  mainMenuNavigation = object->GetInParents<MainMenuNavigation>();
  if (!mainMenuNavigation) return;

  initialData = mainMenuNavigation->learnView->object->Get<InitialData>();
  myFriends = mainMenuNavigation->friendsView->object->Get<MyFriends>();
  myFriends->menuButton = this;
  myFriendsInitialData = myFriends->object->Get<MyFriendsInitialData>();
  myFriendsInitialData->initialData = initialData;
}

// --- The lock

static std::string FriendsPageName() {
  return FirstToUpper(ILocalizationManager::CurrentCulture().Lower(Terms::labelFriends()));
}

Task<void> FriendsMenuButton::Refresh() {
  object->SetActive(Deployment::Get().hasAccounts);

  // Wait up to two seconds for the child's data. None is fetched for guests.
  const bool isFetched = initialData && UserManager::HasAccount() && !Chars::IsBlank(UserManager::student->api_token);
  for (int tries = 0; isFetched && tries < 20; ++tries) {
    const bool hasArrived = initialData->data || initialData->errorRefreshing;
    if (hasArrived) break;
    co_await Seconds(0.1);
  }

  // All three areas are open. Their settings only decide whether they show the class.
  leaderboardsUnlocked = true;
  newsfeedUnlocked = true;
  secretFilesUnlocked = true;
  co_await EnableOrDisableButton();
  isLockStateKnown = true;
}

void FriendsMenuButton::SetLock(bool isLocked, bool adultCanOpen) {
  padlock->SetActive(isLocked);
  locked = isLocked;
  unlockable = isLocked && adultCanOpen;
}

Task<void> FriendsMenuButton::EnableOrDisableButton() {
  using State = CurrentStateManager;
  if (BuildSettings::Instance->enableMyPagesAccess) co_return SetLock(/*isLocked=*/false, /*adultCanOpen=*/false);

  const bool isGuest = !UserManager::student || UserManager::student->IsGuest();
  if (isGuest || !State::QuestionsAnsweredAtLeastOnceToday()) {
    SetLock(/*isLocked=*/true, /*adultCanOpen=*/false);
    const bool meetsTarget = co_await State::IsUserMeetingTarget();
    message = meetsTarget ? Terms::messagePageLockedNoWorkToday()
                          : Format(Terms::messageMustBeInGreenZoneToUnlockX(), FriendsPageName());
    co_return;
  }

  const bool isPlaced = State::IsAssessmentDone() || !State::GetJsonProperty(StateKeys::assessmentData).IsNull();
  if (isPlaced) {
    const bool meetsTarget = co_await State::IsUserMeetingTarget();
    co_return SetLock(/*isLocked=*/!meetsTarget, /*adultCanOpen=*/true);
  }
  SetLock(/*isLocked=*/true, /*adultCanOpen=*/false);
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  message = isTables ? Terms::messagePressInitialCalibration() : Terms::messagePressBaseline();
}

// --- A tap

Task<void> FriendsMenuButton::MenuButtonOnClick() {
  mainMenuNavigation->drawer->Hide();
  if (!isLockStateKnown) co_await Refresh();

  if (!locked) {
    GoToMyFriends();
  } else if (unlockable) {
    const std::string reason = Format(Terms::messageMustBeInGreenZoneToUnlockX(), FriendsPageName());
    mainMenuNavigation->pinModalManager->ShowWithLockReason(reason, {this, [this] { GoToMyFriends(); }});
  } else if (MainMenuNavigation::MustSignUpFirst()) {
    AppHooks::ShowNextSignUpViewIfRequired();
  } else {
    ExplainLock();
  }
}

void FriendsMenuButton::ExplainLock() {
  // Guests can't unlock the page by working, only by signing up, and that needs the internet.
  const bool needsInternet = !UserManager::HasAccount() && !NetworkManager::Instance->internetIsAvailable;
  const std::string title =
      needsInternet ? Terms::titleDeviceOffline() : Format(Terms::messageXLocked(), FriendsPageName());
  okPopup->ShowPopup({.title = title,
                      .message = needsInternet ? Terms::messageFeatureUnavailableOffline() : message,
                      .position = myFriends->object->PositionInWorldUnits()});
}

Task<void> FriendsMenuButton::GoToMyFriends() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Friends");
  if (loadingMyFriends) co_return;
  ScopedFlag loading(this, loadingMyFriends);
  myFriends->InitialiseView();
  const bool isShown = mainMenuNavigation->ShowView(mainMenuNavigation->friendsView);
  if (!isShown) co_return;
  mainMenuNavigation->ActivateButtonBackground(activeBackground);

  {
    ScopedLoadingOverlay cover({}, /*isModal=*/false,
                               {Terms::loadingYourFriendsPage(), Terms::loadingPreparingYourAchievements()});
    co_await myFriendsInitialData->GetInitialData();
  }
  if (!mainMenuNavigation->friendsView->IsShown()) co_return;
  myFriends->DestroyContents();  // some may be left over from last time, if the view has stayed open
  if (newsfeedUnlocked) myFriends->newsfeedTabButton->Press();
  else if (leaderboardsUnlocked) myFriends->leaderboardsTabButton->Press();
  else myFriends->secretFilesTabButton->Press();
}
