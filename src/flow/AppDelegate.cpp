#include "flow/AppDelegate.h"

#include "core/BuildSettings.h"
#include "data/DatabaseManager.h"
#include "engine/storage/StoredSettings.h"
#include "flow/ProcessDeepLinkManager.h"
#include "localisation/ILocalizationManager.h"
#include "network/NetworkManager.h"
#include "network/RemoteConfigManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "ui/ColouredOverlay.h"

COMPONENT(AppDelegate)

Ref<AppDelegate> AppDelegate::Instance;

void AppDelegate::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  // This only stores the link and its region. OnPauseChanged follows the link a moment later, when the app is back.
  Platform::onLinkOpened.Add(this, [](const std::string& link) { ProcessDeepLinkManager::ProcessLink(link); });
}

// --- Pausing and resuming

void AppDelegate::OnPauseChanged(bool paused) {
  // In the small flavours, nobody signs in, so there's no work to save and no session to check.
  if (BuildSettings::Instance->sampleQuestionsBuild || BuildSettings::Instance->previewExtrasBuild) return;

  if (paused) {
    UpdateStudentInDatabaseAndOnServer();
    // If the device has slept, the pause began a while ago, because we only hear of it when the device wakes up.
    const int64_t closedAt = Days::Now() - Platform::secondsSincePause;
    StoredSettings::SetText("appClosedTimestamp", std::to_string(closedAt));
  } else {
    if (isReady) DetermineLoginState(ProcessDeepLinkManager::IsLinkPending());
    CheckInternetConnection();
    RemoteServicesManager::InitializeRemoteServices();  // updates the remote settings
  }
}

void AppDelegate::CheckInternetConnection() {
  if (NetworkManager::Instance) NetworkManager::Instance->CheckInternetConnection(/*forceCheck=*/true);
}

// --- Signing out

void AppDelegate::NullCurrentUser(bool nullParent) {
  UserManager::NullParentAndStudent(nullParent);
  CurrentStateManager::NullCurrentState();
  if (ColouredOverlay::Instance) ColouredOverlay::Instance->UpdateColor();
  // The cache is for this child's curriculum. For the next user, check the connection at short intervals again.
  if (DatabaseManager::Instance) DatabaseManager::Instance->questionDAO->ClearCache();
  if (NetworkManager::Instance) NetworkManager::Instance->ResetSecondsBeforeNextConnectivityCheck();
}

Task<void> AppDelegate::NullCurrentUserAsync(bool nullParent) {
  NullCurrentUser(nullParent);
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
}

// --- Saving

Task<void> AppDelegate::UpdateStudentInDatabaseAndOnServerAsync() {
  if (!UserManager::student || CurrentStateManager::currentState.IsNull()) co_return;
  Student& student = *UserManager::student;
  const bool isGuest = student.IsGuest();
  const bool isBeingAddedToFamily = isGuest && student.family_id;
  if (isBeingAddedToFamily) co_return;  // this child is only stored once they have been registered

  UserManager::SaveStudentOnDevice();
  if (isGuest || BuildSettings::Instance->bypassUpdateStudentCalls || !NetworkManager::Instance) co_return;
  // If this fails, the next save sends the whole document again.
  co_await NetworkManager::Instance->UpdateStudent(student.id, student.api_token, BuildSettings::Instance->productId,
                                                   CurrentStateManager::currentState.Write());
}
