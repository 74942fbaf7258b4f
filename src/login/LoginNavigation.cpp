#include "login/LoginNavigation.h"

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"
#include "flow/session/RememberedPupil.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"

COMPONENT(LoginNavigation)

// Older versions only knew whether somebody belongs to the UK.
static void RepairRegion() {
  const std::string region = Culture::Neutral().Lower(StoredSettings::GetText("region"));
  const bool isKnown = std::ranges::count(Constants::validRegionStrings, region) > 0;
  if (!isKnown && StoredSettings::GetText("isUKRegionUser").contains("true")) StoredSettings::SetText("region", "uk");
}

void LoginNavigation::Start() {
  ILoginNavigation::Start();
  for (const Ref<Text>& text : appVersionTexts) {
    text->SetText(Terms::labelAppVersion() + " " + Util::GetCurrentAppVersion());
  }
  for (const char* button : {"loginButton", "classCodeButton", "diagnosticsButton"})
    loginOrGetStartedView->object->Find(button)->SetActive(Deployment::Get().hasAccounts);
  RepairRegion();
}

// --- The first screen's buttons

bool LoginNavigation::AskForRegion(std::function<void()> goOn) {
  if (!RegionSelectionView::IsRegionMissing()) return false;
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  signUp->Show(signUp->regionSelectionView, {this, [signUp, goOn] {
                                               signUp->onNextButtonClicked = {};
                                               signUp->HideAllViews();
                                               goOn();
                                             }});
  return true;
}

void LoginNavigation::LoginButtonOnClick() {
  if (!AskForRegion([this] { LoginButtonOnClick(); })) loginView->Show();
}

void LoginNavigation::ClassCodeButtonOnClick() {
  if (!classCode || !classCodeView || AskForRegion([this] { ClassCodeButtonOnClick(); })) return;
  classCode->ShowAccountSelection();
  classCodeView->Show();
}

void LoginNavigation::GetStartedButtonOnClick() {
  AnalyticsManager::LogEvent("get_started_button_press");
  if (!GoOnAsGuest()) ClearUserData();
}

// A link has led here from a guest, and perhaps a family has used the app since. Getting started must not delete the
// guest's work. A guest who logs out is deleted at once.
bool LoginNavigation::GoOnAsGuest() {
  const auto guest = StudentDAO::Instance->GetGuest();
  const bool isWaiting = guest && (guest->HasDocument() || StoredSettings::GetText("loginState") == "signup");
  if (!isWaiting) return false;
  AppDelegate::Instance->NullCurrentUser();
  RememberedPupil::ForgetAnswers();  // of whoever was here since
  StoredSettings::SetText("loginState", "signup");
  AppDelegate::Instance->DecideForGuest();
  return true;
}

void LoginNavigation::NavigateToNetworkDiagnostics() { SceneParameters::LoadScene("NetworkDiagnostics"); }

// What belongs to the device and not to a user stays. Without the last two, the next start would count as the first one
// ever and make the databases anew.
static void ForgetSettingsOfUser() {
  const std::string server = StoredSettings::GetText("server", "LIVE"), region = StoredSettings::GetText("region");
  const std::string isUKRegionUser = StoredSettings::GetText("isUKRegionUser", "false");
  const std::string databaseVersion = StoredSettings::GetText("databaseVersion", "0.0.0");
  const int64_t appOpened = StoredSettings::GetNumber("AppOpened");
  StoredSettings::DeleteAll();
  StoredSettings::SetText("server", server);
  if (!region.empty()) StoredSettings::SetText("region", region);
  StoredSettings::SetText("isUKRegionUser", isUKRegionUser);
  StoredSettings::SetText("databaseVersion", databaseVersion);
  StoredSettings::SetNumber("AppOpened", appOpened);
}

// The pupils of this device stay: their work may not have been sent yet.
void LoginNavigation::ClearUserData() {
  ForgetSettingsOfUser();
  AppDelegate::Instance->NullCurrentUser();
  StudentDAO::Instance->DeleteStudentFromId(0);
  const SignUpManager& signUp = *SignUpManager::Instance;
  if (RegionSelectionView::IsRegionMissing()) SignUpManager::Instance->Show(signUp.regionSelectionView);
  else SignUpManager::Instance->Show(signUp.curriculumSelectionView);
}

// --- An app that is too old

Task<void> LoginNavigation::CheckForForcedUpdate() {
  if (Util::ActivePlatform() == Util::Platform::WEBGL) co_return;
  const auto reply = co_await NetworkManager::Instance->CheckForForcedUpdate();
  const Callback<> update = {this, [address = reply.upgradeURL] { Util::OpenURL(address); }};
  if (reply.status == 0 && reply.message && !reply.message->empty()) {
    choiceModal->ShowPopup({.title = Terms::labelUpdate(), .message = reply.message});
  } else if (reply.status == 1 || reply.status == 2) {
    const bool mustUpdate = reply.status == 2;
    choiceModal->ShowPopup({.title = Terms::titleUpdate(),
                            .message = reply.message,
                            .primaryLabel = Terms::labelUpdate(),
                            .secondaryLabel = mustUpdate ? std::nullopt : std::optional(Terms::responseNotYet()),
                            .primaryButtonOnClick = update,
                            .keepOpenOnPress = mustUpdate});
  }
}

void LoginNavigation::ShowStandardErrorMessage() { ShowLoginError("", Terms::messageSorryThereWasAnError()); }

void LoginNavigation::ShowLoginError(const std::string& title, const std::string& message,
                                     ChoiceModal::TitleIcon icon) {
  choiceModal->ShowPopup({.title = title, .message = message, .titleIcon = icon});
}
