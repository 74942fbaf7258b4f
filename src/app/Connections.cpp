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

void ConnectProgress() {
  HigherServices::UpdateBadgeProgress = BadgeManager::UpdateBadgeProgress;
  HigherServices::UpdateTimeDependentBadgeProgress = BadgeManager::UpdateTimeDependentBadgeProgress;
  HigherServices::CalculateIterationScore = AssessmentManager::CalculateIterationScore;
  QuestionDAO::countryCodeOfUser = CountryCodeOfUser;
}

static void ConnectOverlays() {
  HigherServices::ShowOfflineFlag = [] {
    if (OfflineFlag::Instance) OfflineFlag::Instance->Show();
  };
  HigherServices::HideOfflineFlag = [](bool atOnce) {
    if (OfflineFlag::Instance) OfflineFlag::Instance->Hide(atOnce);
  };
  HigherServices::ExplainOffline = [] {
    if (OfflineFlag::Instance) OfflineFlag::Instance->OfflineButtonOnClick();
  };
  HigherServices::SetOfflineFlagText = [](const std::string& text) {
    if (OfflineFlag::Instance) OfflineFlag::Instance->SetFlagText(text);
  };
  HigherServices::ShowColouredOverlay = [] {
    if (ColouredOverlay::Instance) ColouredOverlay::Instance->UpdateColor();
  };
}

static void ConnectSignUp() {
  HigherServices::SignUpViewIsRequired = SignUpManager::ViewIsRequired;
  HigherServices::ShowNextSignUpViewIfRequired = [] {
    if (SignUpManager::Instance) SignUpManager::Instance->ShowNextViewIfRequired();
  };
  HigherServices::RegisterHomeStudent = [](Parent parent, std::string name, std::optional<std::string> dateOfBirth) {
    return RegistrationManager::RegisterHomeStudent(parent, name, dateOfBirth);
  };
}

void ConnectScreens() {
  SceneParameters::loader = LoadSceneCovered;
  ILocalizationManager::countryCodeOfUser = CountryCodeOfUser;
  ConnectOverlays();
  ConnectSignUp();
}
