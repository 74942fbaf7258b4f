// Decides which screen the app opens, based on the link, who was signed in, and how long the app was closed.
#include <cstdlib>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "data/StudentDAO.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "flow/AppDelegate.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/SceneLoading.h"
#include "localisation/ILocalizationManager.h"
#include "network/ActiveServer.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

// Returns how many seconds the app was closed. If the clock has been set back since, the time would be negative, and
// the previous user would stay signed in. So this ignores the sign, because the next class may have the tablet by now.
static int64_t SecondsSinceClosed() {
  return std::abs(Days::Now() - ParseLong(StoredSettings::GetText("appClosedTimestamp", "0")));
}

static void LogAutoLogout(const std::string& userType) {
  AnalyticsManager::LogEvent("auto_logout", "user_type", userType);
}

static bool IsDocumentLoaded() { return !CurrentStateManager::currentState.IsNull(); }

// Returns true if the child has only just started, and may stay in this scene. Nobody may stay on the splash screen.
static bool MayStayAsBeginner() {
  const bool isOnSplashScreen = Scenes::Active() == "Splash";
  if (!IsDocumentLoaded() || isOnSplashScreen) return false;
  return CurrentStateManager::GetJsonProperty(StateKeys::questionAnsweredArray.AsStored()).Size() == 0;
}

// Returns true if a login form is open. The form should stay as it is, because the user may just have looked up a
// password or a class code in another app.
static bool IsFillingInLogin() {
  const std::string& scene = Scenes::Active();
  return !UserManager::student && !IsDocumentLoaded() && (scene == "Login" || scene == "AccessCodeLogin");
}

Task<void> AppDelegate::DetermineLoginStateAsync(bool useDeepLinkManager) {
  const bool isSessionExpired = SecondsSinceClosed() > Constants::numberOfSecondsBeforeStudentIsLoggedOut;
  // A scene that is requested while another one is loading would never open.
  co_await Until([] { return !SceneParameters::sceneLoading; });

  if (useDeepLinkManager) {
    const bool isFollowingLink = HandleDeepLink();
    if (isFollowingLink) co_return;
  } else {
    ssoRequestType.clear();  // the user has come back without a link, so they have given up signing on
  }
  if (IsFillingInLogin() && !isSessionExpired) co_return;

  const std::string loginState = StoredSettings::GetText("loginState", "none");
  if (loginState == "none") ReturnToLoginIfNeeded();
  else if (loginState == "parent") co_await ReturnToStudentTilesIfNeeded(isSessionExpired);
  else if (loginState == "student") co_await SignOutStudentIfNeeded(isSessionExpired);
  else if (loginState == "signup") co_await ResumeGuest();
  else if (!UserManager::student || !IsDocumentLoaded()) co_await SignOutAutomatically("Student");  // unknown state
}

// Does nothing if the database couldn't be opened, because the next launch may find the user again.
static void StoreThatNobodyIsSignedIn() {
  if (StudentDAO::Instance->database) StoredSettings::SetText("loginState", "none");
}

Task<void> AppDelegate::SignOutAutomatically(std::string loggedUserType) {
  LogAutoLogout(loggedUserType);
  co_await NullCurrentUserAsync();
  StoreThatNobodyIsSignedIn();
  LoadLoginScene();
}

// --- First screen for each kind of user

void AppDelegate::ReturnToLoginIfNeeded() {
  if (MayStayAsBeginner()) return;
  LogAutoLogout("None");
  NullCurrentUser();
  LoadLoginScene();
}

Task<void> AppDelegate::ReturnToStudentTilesIfNeeded(bool isSessionExpired) {
  const bool isInUse = IsDocumentLoaded() && !isSessionExpired;
  if (MayStayAsBeginner() || isInUse) co_return;

  constexpr int64_t unknown = -1;
  const int64_t parentId = StoredSettings::GetNumber("lastLoggedInUserID", unknown);
  // No ID is stored for parents who logged in through a web page.
  if (parentId == unknown) co_return co_await SignOutAutomatically("SSO");
  const std::optional<Parent> parent = StudentDAO::Instance->GetParentFromId(int32_t(parentId));
  if (!parent) co_return co_await SignOutAutomatically("Student");

  // The parent stays signed in and chooses a child.
  LogAutoLogout("Parent");
  co_await NullCurrentUserAsync(/*nullParent=*/false);
  UserManager::parent = parent;
  LoadLoginScene({.parent = parent, .viewToShow = "studentTiles"});
}

Task<void> AppDelegate::SignOutStudentIfNeeded(bool isSessionExpired) {
  if (isSessionExpired) co_return co_await SignOutAutomatically("Student");
  if (!UserManager::student && !IsDocumentLoaded()) co_await SignOutAutomatically("None");
}

// Stores the guest's details in the settings, from which the sign-up creates the account. Otherwise, the account might
// get the details of another child who used this device.
static void StoreGuestSignUpDetails() {
  StoredSettings::SetText("ChildFirstName", UserManager::student->first_name.value_or("Guest"));
  // If the document has no date of birth yet, keep the stored one, which the guest may have typed during the sign-up.
  const std::optional<std::string> dateOfBirth = CurrentStateManager::GetDateOfBirthString();
  if (dateOfBirth) StoredSettings::SetText("ChildDateOfBirth", *dateOfBirth);
}

// Works out the guest's streak again, because it may have seemed to be over while the clock was ahead. Merging the
// document with a copy of itself does this. For other children, it happens at each sign-in.
static void RecalculateStreak() {
  const Json& document = CurrentStateManager::currentState;
  CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(document, document.Copy());
}

// Opens the main menu for this device's guest, or the login scene if there's no guest.
Task<void> AppDelegate::ResumeGuest() {
  if (UserManager::student) co_return;

  UserManager::student = StudentDAO::Instance->GetGuest();
  if (!UserManager::student) {
    StoreThatNobodyIsSignedIn();
    co_return LoadLoginScene();
  }
  co_await CurrentStateManager::InitializeCurrentState();
  RecalculateStreak();
  StoreGuestSignUpDetails();
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  SceneParameters::LoadScene("MainMenu");
}

// --- Following links

// Opens the login scene, which reads the rest of the link.
static void OpenLoginForLink(const std::string& view = "") {
  AppDelegate::Instance->NullCurrentUser();
  SceneParameters::LoadScene("Login", {.navigatingFrom = "DeepLink", .viewToShow = view});
}

static void UseRegionOfLink() {
  const std::string region = ProcessDeepLinkManager::IsLinkFromUS() ? "us" : "uk";
  StoredSettings::SetText("region", region);
  if (!BuildSettings::Instance->isDevelopmentEnabled) return Util::SetProductionUrls(region);
  StoredSettings::SetText("server", region == "us" ? "US-LIVE" : "LIVE");
  Util::SetUrlsForActiveServer();
}

static void UseTestEnvironmentOfLink() {
  const std::string host = ProcessDeepLinkManager::host.value_or("");
  const bool isUS = ProcessDeepLinkManager::IsLinkFromUS();
  StoredSettings::SetText("region", isUS ? "us" : "uk");

  const std::string serverRegion = isUS ? "US" : "UK";
  if (host.contains(".qa.")) StoredSettings::SetText("server", serverRegion + "-QA");
  else if (host.contains(".dev.")) StoredSettings::SetText("server", serverRegion + "-DEV");
  else if (host.contains(".stage.")) StoredSettings::SetText("server", serverRegion + "-STAGING");
  Util::SetUrlsForActiveServer();
}

// Forgets who was signed in, but doesn't delete any children, because any web page can send this link.
static void ForgetSignedInUser() {
  ProcessDeepLinkManager::Reset();
  StoredSettings::SetText("loginState", "none");
  StoredSettings::Delete("lastLoggedInUserID");
}

// Returns true if somebody may be using the app, and the link is from a sign-on that it isn't waiting for. Such links
// must be ignored, because the login scene would only sign out the current user, perhaps a child who is just being
// registered.
static bool IsLinkFromUnexpectedSignOn() {
  const bool isFromSignOn =
      ProcessDeepLinkManager::GetParameter("api_token") && ProcessDeepLinkManager::GetParameter("auth");
  const bool isExpected = !AppDelegate::Instance->ssoRequestType.empty();
  if (!isFromSignOn || isExpected) return false;

  const bool isNobodyHere = Scenes::Active() == "Splash" && StoredSettings::GetText("loginState") != "signup";
  return !isNobodyHere;
}

bool AppDelegate::HandleDeepLink() {
  // Every link is for an account. Without accounts, it would only interrupt a guest.
  const bool canFollowLinks = Deployment::Get().hasAccounts;
  bool isFollowing = false;
  if (canFollowLinks) isFollowing = OpenDeepLink();
  if (!isFollowing) ProcessDeepLinkManager::Reset();
  return isFollowing;
}

// Notes that the link's parent has just created an account, so that the next try only has to register the child.
void AppDelegate::RememberChildlessParent() {
  const bool isNewParent = ProcessDeepLinkManager::GetParameter("auth") == "signup";
  if (isNewParent) childlessParentId = ProcessDeepLinkManager::GetParameter("user_id");
}

bool AppDelegate::OpenDeepLink() {
  const std::string route = ProcessDeepLinkManager::route.value_or("");
  const bool isTestLink = BuildSettings::Instance->isDevelopmentEnabled && ProcessDeepLinkManager::IsTestSchoolSignOn();
  const bool isParentSignOn = route == Constants::deepLinkParentSsoLogin;
  const bool isStudentSignOn = route == Constants::deepLinkStudentSsoLogin;
  const bool isAccountDeleted =
      route == Constants::deepLinkAccountDeletion && ProcessDeepLinkManager::GetParameter("account_deleted") == "1";
  if (ProcessDeepLinkManager::IsSchoolSignOn()) {
    UseRegionOfLink();
    OpenLoginForLink("studentLogin");
  } else if (isTestLink) {
    UseTestEnvironmentOfLink();
    OpenLoginForLink();
  } else if (isParentSignOn && ssoRequestType == "signup") {
    HandleParentSignUpDeepLink();
  } else if (isParentSignOn && IsLinkFromUnexpectedSignOn()) {
    RememberChildlessParent();
    return false;
  } else if (isParentSignOn || isStudentSignOn || route == Constants::deepLinkSwitchApp) {
    OpenLoginForLink();
  } else if (route == Constants::deepLinkClassCode) {
    OpenLoginForLink("classCode");
  } else if (isAccountDeleted) {
    ForgetSignedInUser();
    OpenLoginForLink();
  } else {
    return false;
  }
  return true;
}
