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

// Sets the region if an older version of the app has only stored whether the user is in the UK.
static void MigrateRegionSetting() {
  const std::string region = Culture::Invariant().Lower(StoredSettings::GetText("region"));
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
  MigrateRegionSetting();
}

// --- The first screen's buttons

bool LoginNavigation::AskForRegionIfMissing(std::function<void()> onRegionChosen) {
  if (!RegionSelectionView::IsRegionMissing()) return false;
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  signUp->Show(signUp->regionSelectionView, {this, [signUp, onRegionChosen] {
                                               signUp->onNextButtonClicked = {};
                                               signUp->HideAllViews();
                                               onRegionChosen();
                                             }});
  return true;
}

void LoginNavigation::LoginButtonOnClick() {
  if (!AskForRegionIfMissing([this] { LoginButtonOnClick(); })) loginView->Show();
}

void LoginNavigation::ClassCodeButtonOnClick() {
  if (!classCode || !classCodeView || AskForRegionIfMissing([this] { ClassCodeButtonOnClick(); })) return;
  classCode->ShowAccountSelection();
  classCodeView->Show();
}

void LoginNavigation::GetStartedButtonOnClick() {
  AnalyticsManager::LogEvent("get_started_button_press");
  if (!TryResumeGuest()) ClearUserData();
}

// Continues with the guest stored on this device, if any, so that getting started doesn't delete their work. A guest is
// still stored if a link has interrupted them, but guests who log out are deleted straight away.
bool LoginNavigation::TryResumeGuest() {
  const auto guest = StudentDAO::Instance->GetGuest();
  const bool isWaiting = guest && (guest->HasDocument() || StoredSettings::GetText("loginState") == "signup");
  if (!isWaiting) return false;
  AppDelegate::Instance->NullCurrentUser();
  RememberedPupil::ClearSignUpAnswers();  // they may belong to somebody who used the app in between
  StoredSettings::SetText("loginState", "signup");
  AppDelegate::Instance->ResumeGuest();
  return true;
}

void LoginNavigation::NavigateToNetworkDiagnostics() { SceneParameters::LoadScene("NetworkDiagnostics"); }

// Deletes the user's settings, but keeps those that belong to the device. Without "databaseVersion" and "AppOpened",
// the next launch would count as the very first one and rebuild the databases.
static void DeleteUserSettings() {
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

// Forgets the user and deletes the guest. Pupils stay on this device, because their work may not have been uploaded
// yet.
void LoginNavigation::ClearUserData() {
  DeleteUserSettings();
  AppDelegate::Instance->NullCurrentUser();
  StudentDAO::Instance->DeleteStudentFromId(0);
  const SignUpManager& signUp = *SignUpManager::Instance;
  if (RegionSelectionView::IsRegionMissing()) SignUpManager::Instance->Show(signUp.regionSelectionView);
  else SignUpManager::Instance->Show(signUp.curriculumSelectionView);
}

// --- Updates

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
