#include "app/NetworkServices.h"

#include "flow/AppDelegate.h"
#include "flow/LoadingIndicator.h"
#include "flow/OfflineFlag.h"
#include "flow/ProcessDeepLinkManager.h"
#include "network/HigherServices.h"

// HigherServices::StopReadingAloud is given by the exercise.
void ConnectNetworkServices() {
  using namespace HigherServices;
  ShowOfflineFlag = [] {
    if (OfflineFlag::Instance) OfflineFlag::Instance->Show();
  };
  HideOfflineFlag = [](bool instantly) {
    if (OfflineFlag::Instance) OfflineFlag::Instance->Hide(instantly);
  };
  SetOfflineFlagText = [](const std::string& text) {
    if (OfflineFlag::Instance) OfflineFlag::Instance->SetFlagText(text);
  };
  ShowLoadingIndicator = [] {
    if (LoadingIndicator::Instance) LoadingIndicator::Instance->Show();
  };
  HideLoadingIndicator = [] {
    if (LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  };

  DetermineLoginState = [](bool useLink) { return AppDelegate::Instance->DetermineLoginStateAsync(useLink); };
  ProcessLink = ProcessDeepLinkManager::ProcessLink;
  SetSsoRequestType = [](const std::string& type) { AppDelegate::Instance->ssoRequestType = type; };
  SaveStudent = [] { return AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync(); };
  NullCurrentUser = [](bool nullParent) { AppDelegate::Instance->NullCurrentUser(nullParent); };
}
