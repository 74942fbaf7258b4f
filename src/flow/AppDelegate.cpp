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
  // This only stores the link. OnPauseChanged follows it a moment later, when the app is back.
  Platform::onLinkOpened.Add(this, [](const std::string& link) { ProcessDeepLinkManager::ProcessLink(link); });
}

// --- Pausing and resuming

void AppDelegate::OnPauseChanged(bool paused) {
  if (BuildSettings::Instance->sampleQuestionsBuild || BuildSettings::Instance->previewExtrasBuild) return;
  if (paused) {
    UpdateStudentInDatabaseAndOnServer();
    const int64_t closed = Days::Now() - Platform::secondsSincePause;
    StoredSettings::SetText("appClosedTimestamp", std::to_string(closed));
    return;
  }
  if (isReady) DetermineLoginState(ProcessDeepLinkManager::IsLinkPending());
  CheckInternetConnection();
  RemoteServicesManager::InitializeRemoteServices();
}

void AppDelegate::CheckInternetConnection() {
  if (NetworkManager::Instance) NetworkManager::Instance->CheckInternetConnection(true);
}

// --- Signing out

void AppDelegate::NullCurrentUser(bool nullParent) {
  UserManager::NullParentAndStudent(nullParent);
  CurrentStateManager::NullCurrentState();
  if (ColouredOverlay::Instance) ColouredOverlay::Instance->UpdateColor();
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
  if (isGuest && student.family_id) co_return;

  UserManager::SaveStudentOnDevice();
  if (isGuest || BuildSettings::Instance->bypassUpdateStudentCalls || !NetworkManager::Instance) co_return;
  // If this fails, the next save sends the whole document again.
  co_await NetworkManager::Instance->UpdateStudent(student.id, student.api_token, BuildSettings::Instance->productId,
                                                   CurrentStateManager::currentState.Write());
}
