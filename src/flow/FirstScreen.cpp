// Which screen the app opens: from the link, from the kind of user who was signed in, and from how long ago that was.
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

// After the clock was set back nobody knows. The next class may have the tablet by now, so it counts as long ago.
static int64_t SecondsSinceClosed() {
  return std::abs(Days::Now() - ParseLong(StoredSettings::GetText("appClosedTimestamp", "0")));
}

static void ReportAutoLogout(const std::string& userType) {
  AnalyticsManager::LogEvent("auto_logout", "user_type", userType);
}

static bool HasDocument() { return !CurrentStateManager::currentState.IsNull(); }

// Somebody who has only just begun.
static bool HasAnsweredNothing() {
  return HasDocument() &&
         CurrentStateManager::GetJsonProperty(StateKeys::questionAnsweredArray.AsStored()).Size() == 0 &&
         Scenes::Active() != "Splash";
}

// Has perhaps only looked up a password or a class code elsewhere: the form stays as it was.
static bool IsFillingInLogin() {
  const std::string& scene = Scenes::Active();
  return !UserManager::student && !HasDocument() && (scene == "Login" || scene == "AccessCodeLogin");
}

Task<void> AppDelegate::DetermineLoginStateAsync(bool useDeepLinkManager) {
  const bool isOverLimit = SecondsSinceClosed() > Constants::numberOfSecondsBeforeStudentIsLoggedOut;
  // A scene that is asked for while another one loads would never come.
  co_await Until([] { return !SceneParameters::sceneLoading; });

  if (useDeepLinkManager) {
    if (FollowLink()) co_return;
  } else {
    ssoRequestType.clear();
  }

  if (IsFillingInLogin() && !isOverLimit) co_return;
  const std::string loginState = StoredSettings::GetText("loginState", "none");
  if (loginState == "none") DecideForNobody();
  else if (loginState == "parent") co_await DecideForParent(isOverLimit);
  else if (loginState == "student") co_await DecideForStudent(isOverLimit);
  else if (loginState == "signup") co_await DecideForGuest();
  else if (!UserManager::student || !HasDocument()) co_await SignOut("Student");
}

// A database that doesn't open finds nobody. The next start may find them again.
static void StoreThatNobodyIsSignedIn() {
  if (StudentDAO::Instance->database) StoredSettings::SetText("loginState", "none");
}

Task<void> AppDelegate::SignOut(std::string userType) {
  ReportAutoLogout(userType);
  co_await NullCurrentUserAsync();
  StoreThatNobodyIsSignedIn();
  LoadLoginScene();
}

// --- By the kind of user

void AppDelegate::DecideForNobody() {
  if (HasAnsweredNothing()) return;
  ReportAutoLogout("None");
  NullCurrentUser();
  LoadLoginScene();
}

Task<void> AppDelegate::DecideForParent(bool isOverLimit) {
  if (HasAnsweredNothing() || (HasDocument() && !isOverLimit)) co_return;

  const int64_t id = StoredSettings::GetNumber("lastLoggedInUserID", -1);
  if (id == -1) co_return co_await SignOut("SSO");
  std::optional<Parent> parent = StudentDAO::Instance->GetParentFromId(int32_t(id));
  if (!parent) co_return co_await SignOut("Student");

  // The parent stays signed in and chooses a child.
  ReportAutoLogout("Parent");
  co_await NullCurrentUserAsync(false);
  UserManager::parent = parent;
  LoadLoginScene({.parent = parent, .viewToShow = "studentTiles"});
}

Task<void> AppDelegate::DecideForStudent(bool isOverLimit) {
  if (isOverLimit) co_return co_await SignOut("Student");
  if (!UserManager::student && !HasDocument()) co_await SignOut("None");
}

// The sign-up makes the account from these settings, and another child may have left its own there meanwhile.
static void StoreAnswersOfGuest() {
  StoredSettings::SetText("ChildFirstName", UserManager::student->first_name.value_or("Guest"));
  const std::optional<std::string> born = CurrentStateManager::GetDateOfBirthString();
  if (born) StoredSettings::SetText("ChildDateOfBirth", *born);
}

// While the clock was ahead, the streak seemed to be over. The days of work show how long it has lasted, and are
// counted where two copies of a document meet. Others have that at each sign-in.
static void CountStreakAnew() {
  const Json& document = CurrentStateManager::currentState;
  CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(document, document.Copy());
}

// Somebody who tries the app without an account.
Task<void> AppDelegate::DecideForGuest() {
  if (UserManager::student) co_return;
  UserManager::student = StudentDAO::Instance->GetGuest();
  if (UserManager::student) {
    co_await CurrentStateManager::InitializeCurrentState();
    CountStreakAnew();
    StoreAnswersOfGuest();
    co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
    SceneParameters::LoadScene("MainMenu");
  } else {
    StoreThatNobodyIsSignedIn();
    LoadLoginScene();
  }
}

// --- By the link

// The login scene reads the rest of the link.
static void FollowLinkToLogin(const std::string& view = "") {
  AppDelegate::Instance->NullCurrentUser();
  SceneParameters::LoadScene("Login", {.navigatingFrom = "DeepLink", .viewToShow = view});
}

static void UseRegionOfLink() {
  const std::string region = ProcessDeepLinkManager::IsFromUS() ? "us" : "uk";
  StoredSettings::SetText("region", region);
  if (!BuildSettings::Instance->isDevelopmentEnabled) return Util::SetProductionUrls(region);
  StoredSettings::SetText("server", region == "us" ? "US-LIVE" : "LIVE");
  Util::SetUrlsForActiveServer();
}

static void UseTestEnvironmentOfLink() {
  const std::string host = ProcessDeepLinkManager::host.value_or("");
  const std::string region = ProcessDeepLinkManager::IsFromUS() ? "us" : "uk";
  StoredSettings::SetText("region", region);
  for (const auto& [label, name] : {std::pair(".qa.", "-QA"), {".dev.", "-DEV"}, {".stage.", "-STAGING"}}) {
    if (!host.contains(label)) continue;
    StoredSettings::SetText("server", (region == "us" ? "US" : "UK") + std::string(name));
    break;
  }
  Util::SetUrlsForActiveServer();
}

// Any web page can send this link, so it deletes no child.
static void ForgetDeletedFamily() {
  ProcessDeepLinkManager::Reset();
  StoredSettings::SetText("loginState", "none");
  StoredSettings::Delete("lastLoggedInUserID");
}

// A sign-on of the web pages counts once, and only while the app waits for it. For any other the login scene would do
// nothing but sign out whoever is here, perhaps a child who is just being registered with all its work.
static bool IsUnexpectedSignOn() {
  const bool isNobodyHere = Scenes::Active() == "Splash" && StoredSettings::GetText("loginState") != "signup";
  return !isNobodyHere && AppDelegate::Instance->ssoRequestType.empty() &&
         ProcessDeepLinkManager::GetParameter("api_token") && ProcessDeepLinkManager::GetParameter("auth");
}

bool AppDelegate::FollowLink() {
  if (!Deployment::Get().hasAccounts) {  // every link is about one, and would only lead a guest away
    ProcessDeepLinkManager::Reset();
    return false;
  }
  const std::string route = ProcessDeepLinkManager::route.value_or("");
  if (ProcessDeepLinkManager::IsSchoolSignOn()) {
    UseRegionOfLink();
    FollowLinkToLogin("studentLogin");
  } else if (BuildSettings::Instance->isDevelopmentEnabled && ProcessDeepLinkManager::IsTestSchoolSignOn()) {
    UseTestEnvironmentOfLink();
    FollowLinkToLogin();
  } else if (route == Constants::deepLinkParentSsoLogin && ssoRequestType == "signup") {
    HandleParentSignUpDeepLink();
  } else if (route == Constants::deepLinkParentSsoLogin && IsUnexpectedSignOn()) {
    // The account is there by now: the next try only has to register the child.
    if (ProcessDeepLinkManager::GetParameter("auth") == "signup")
      parentWithoutChild = ProcessDeepLinkManager::GetParameter("user_id");
    ProcessDeepLinkManager::Reset();
    return false;
  } else if (route == Constants::deepLinkParentSsoLogin || route == Constants::deepLinkStudentSsoLogin ||
             route == Constants::deepLinkSwitchApp) {
    FollowLinkToLogin();
  } else if (route == Constants::deepLinkClassCode) {
    FollowLinkToLogin("classCode");
  } else if (route == Constants::deepLinkAccountDeletion &&
             ProcessDeepLinkManager::GetParameter("account_deleted") == "1") {
    ForgetDeletedFamily();
    FollowLinkToLogin();
  } else {
    ProcessDeepLinkManager::Reset();
    return false;
  }
  return true;
}
