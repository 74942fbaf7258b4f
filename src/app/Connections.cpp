#include "app/Connections.h"

#include "badges/BadgeManager.h"
#include "data/QuestionDAO.h"
#include "flow/FlowConnections.h"
#include "flow/SceneLoading.h"
#include "flow/overlays/OfflineFlag.h"
#include "localisation/ILocalizationManager.h"
#include "login/RegistrationManager.h"
#include "login/signup/SignUpManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/ColouredOverlay.h"

static std::optional<std::string> CountryCodeOfUser() {
  return CurrentStateManager::GetJsonPropertyAs<std::optional<std::string>>(StateKeys::countryCode);
}

void ConnectProgressHooks() {
  AppHooks::UpdateBadgeProgress = BadgeManager::UpdateBadgeProgress;
  AppHooks::UpdateTimeDependentBadgeProgress = BadgeManager::UpdateTimeDependentBadgeProgress;
  AppHooks::CalculateIterationScore = AssessmentManager::CalculateIterationScore;
  QuestionDAO::countryCodeOfUser = CountryCodeOfUser;
}

static void ConnectOverlayHooks() {
  AppHooks::ShowOfflineFlag = [] {
    if (OfflineFlag::Instance) OfflineFlag::Instance->Show();
  };
  AppHooks::HideOfflineFlag = [](bool atOnce) {
    if (OfflineFlag::Instance) OfflineFlag::Instance->Hide(atOnce);
  };
  AppHooks::ExplainOffline = [] {
    if (OfflineFlag::Instance) OfflineFlag::Instance->OfflineButtonOnClick();
  };
  AppHooks::SetOfflineFlagText = [](const std::string& text) {
    if (OfflineFlag::Instance) OfflineFlag::Instance->SetFlagText(text);
  };
  AppHooks::ShowColouredOverlay = [] {
    if (ColouredOverlay::Instance) ColouredOverlay::Instance->UpdateColor();
  };
}

static void ConnectSignUpHooks() {
  AppHooks::SignUpViewIsRequired = SignUpManager::ViewIsRequired;
  AppHooks::ShowNextSignUpViewIfRequired = [] {
    if (SignUpManager::Instance) SignUpManager::Instance->ShowNextViewIfRequired();
  };
  // The function itself can't be assigned, because it has one more parameter.
  AppHooks::RegisterHomeStudent = [](Parent parent, std::string name, std::optional<std::string> dateOfBirth) {
    return RegistrationManager::RegisterHomeStudent(parent, name, dateOfBirth);
  };
}

void ConnectScreenHooks() {
  SceneParameters::loader = LoadSceneWithOverlay;
  ILocalizationManager::countryCodeOfUser = CountryCodeOfUser;
  ConnectOverlayHooks();
  ConnectSignUpHooks();
}
