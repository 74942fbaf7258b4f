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
#include "login/Guest.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"

COMPONENT(LoginNavigation)

// Sets the region if an older version of the app has only stored that the user is in the UK.
static void MigrateRegionSetting() {
  const std::string region = Culture::Invariant().Lower(StoredSettings::GetText("region"));
  const bool isKnown = std::ranges::count(Constants::validRegionStrings, region) > 0;
  const bool isInUK = StoredSettings::GetText("isUKRegionUser").contains("true");
  if (!isKnown && isInUK) StoredSettings::SetText("region", "uk");
}

void LoginNavigation::Start() {
  ILoginNavigation::Start();
  const std::string version = Terms::labelAppVersion() + " " + Util::GetCurrentAppVersion();
  for (const Ref<Text>& text : appVersionTexts) text->SetText(version);

  const bool hasAccounts = Deployment::Get().hasAccounts;
  for (const char* button : {"loginButton", "classCodeButton", "diagnosticsButton"})
    loginOrGetStartedView->object->Find(button)->SetActive(hasAccounts);
  MigrateRegionSetting();
}

// --- The first screen's buttons

bool LoginNavigation::AskForRegionIfMissing(std::function<void()> onRegionChosen) {
  if (!RegionSelectionView::IsRegionMissing()) return false;
  SignUpManager::Instance->AskForRegion({this, std::move(onRegionChosen)});
  return true;
}

void LoginNavigation::LoginButtonOnClick() {
  const bool isAskingForRegion = AskForRegionIfMissing([this] { LoginButtonOnClick(); });
  if (!isAskingForRegion) loginView->Show();
}

void LoginNavigation::ClassCodeButtonOnClick() {
  if (!classCode || !classCodeView) return;
  const bool isAskingForRegion = AskForRegionIfMissing([this] { ClassCodeButtonOnClick(); });
  if (isAskingForRegion) return;
  classCode->ShowAccountSelection();
  classCodeView->Show();
}

void LoginNavigation::GetStartedButtonOnClick() {
  AnalyticsManager::LogEvent("get_started_button_press");
  const bool hasResumed = TryResumeGuest();
  if (!hasResumed) ClearUserData();
}

// Continues with the guest stored on this device, if any, so that getting started doesn't delete their work. A guest is
// still stored if a link has interrupted them, but guests who log out are deleted straight away.
bool LoginNavigation::TryResumeGuest() {
  const std::optional<Student> guest = StudentDAO::Instance->GetGuest();
  if (!guest) return false;
  const bool wasHereLast = StoredSettings::GetText("loginState") == "signup";
  const bool hasWork = guest->HasDocument();  // still theirs if a family has used the app since
  if (!wasHereLast && !hasWork) return false;

  AppDelegate::Instance->NullCurrentUser();
  RememberedPupil::ClearSignUpAnswers();  // they may belong to somebody who used the app in between
  StoredSettings::SetText("loginState", "signup");
  AppDelegate::Instance->ResumeGuest();
  return true;
}

void LoginNavigation::NavigateToNetworkDiagnostics() { SceneParameters::LoadScene("NetworkDiagnostics"); }

// Deletes the user's settings, but keeps those that belong to the device. Without "databaseVersion" and "AppOpened",
// the next launch would count as the very first one and install the questions again. On Android, it would also delete
// the children's work.
static void DeleteUserSettings() {
  const std::string server = StoredSettings::GetText("server", "LIVE");
  const std::string region = StoredSettings::GetText("region");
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

// Forgets the user and deletes the guest. Children with an account stay on this device, because their work may not
// have been uploaded yet.
void LoginNavigation::ForgetUser() {
  DeleteUserSettings();
  AppDelegate::Instance->NullCurrentUser();
  StudentDAO::Instance->DeleteStudentFromId(Guest::id);
}

void LoginNavigation::ClearUserData() {
  ForgetUser();
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  if (RegionSelectionView::IsRegionMissing()) signUp->Show(signUp->regionSelectionView);
  else signUp->Show(signUp->curriculumSelectionView);
}

// --- Updates

Task<void> LoginNavigation::CheckForForcedUpdate() {
  constexpr int upToDate = 0, updateAvailable = 1, updateRequired = 2;
  const bool isInBrowser = Util::ActivePlatform() == Util::Platform::WEBGL;
  if (isInBrowser) co_return;

  const auto reply = co_await NetworkManager::Instance->CheckForForcedUpdate();
  const bool hasMessage = reply.message && !reply.message->empty();
  const bool mustUpdate = reply.status == updateRequired;
  if (reply.status == upToDate && hasMessage) {  // the backend only wants to tell the user something
    choiceModal->ShowPopup({.title = Terms::labelUpdate(), .message = reply.message});
  } else if (reply.status == updateAvailable || mustUpdate) {
    auto update = [address = reply.upgradeURL] { Util::OpenURL(address); };
    choiceModal->ShowPopup({.title = Terms::titleUpdate(),
                            .message = reply.message,
                            .primaryLabel = Terms::labelUpdate(),
                            .secondaryLabel = mustUpdate ? std::nullopt : std::optional(Terms::responseNotYet()),
                            .primaryButtonOnClick = {this, update},
                            .keepOpenOnPress = mustUpdate});
  }
}

void LoginNavigation::ShowStandardErrorMessage() { ShowLoginError("", Terms::messageSorryThereWasAnError()); }

void LoginNavigation::ShowLoginError(const std::string& title, const std::string& message,
                                     ChoiceModal::TitleIcon icon) {
  choiceModal->ShowPopup({.title = title, .message = message, .titleIcon = icon});
}
