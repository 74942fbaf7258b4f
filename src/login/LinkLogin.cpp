// Handles links that sign somebody in, from a web page or from another of our apps.
#include "core/BuildSettings.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "flow/AppDelegate.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "login/LoginNavigation.h"
#include "login/RegistrationManager.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

static std::string LinkParameter(const char* name) { return ProcessDeepLinkManager::GetParameter(name).value_or(""); }

// --- Signing in a child

void LoginNavigation::ShowStudentLoginWithError(const std::string& title, const std::string& message,
                                                ChoiceModal::TitleIcon icon) {
  ShowStudentLogin();
  ShowLoginError(title, message, icon);
}

// Returns true if this device started the sign-on, because then the link contains the `state` that we sent. Also
// forgets that state, because each one only works once.
static bool ConsumeSignOnState(const std::string& state) {
  const std::string expected = std::exchange(AppDelegate::Instance->ssoAuthState, "");
  return !expected.empty() && state == expected;
}

Task<void> LoginNavigation::LogStudentInFromDeepLink() {
  const StudentLink link = {.route = ProcessDeepLinkManager::route.value_or(""),
                            .username = LinkParameter("username"),
                            .apiToken = LinkParameter("api_token"),
                            .loginToken = LinkParameter("login_token")};
  const std::string state = LinkParameter("state");
  const bool hasFailed = LinkParameter("error") == "1";
  const bool isAdult = LinkParameter("error_type") == "USERTYPE";
  ProcessDeepLinkManager::Reset();

  if (hasFailed) {
    const std::string message = isAdult ? Terms::messageSsoErrorUserType() : Terms::messageSorryThereWasAnError();
    co_return ShowStudentLoginWithError("", message);
  }
  // Only a sign-on with a school account returns a login token, and only that sign-on was sent a `state`.
  if (!link.loginToken.empty()) {
    const bool isReplyToUs = ConsumeSignOnState(state);
    if (!isReplyToUs) co_return ShowStudentLoginWithError(Terms::labelError(), Terms::errorTryAgain());
  }
  co_await LogStudentIn(link);
}

static Task<AuthenticateStudentResponse> AuthenticateStudentOfLink(const StudentLink& link) {
  const int product = BuildSettings::Instance->productId;
  if (!link.loginToken.empty()) {
    return NetworkManager::Instance->AuthenticateStudentWithLoginToken(link.loginToken, product);
  }
  return NetworkManager::Instance->AuthenticateStudent(link.username, product, {}, link.apiToken);
}

Task<void> LoginNavigation::LogStudentIn(StudentLink link) {
  ScopedLoadingOverlay cover;
  ScopedLoadingHold hold;  // keeps the loading overlay up, because this scene has only just been opened
  const auto reply = co_await AuthenticateStudentOfLink(link);

  const bool isOffline = reply.error && !NetworkManager::Instance->internetIsAvailable;
  if (isOffline) co_return LogStudentInOffline(link);
  if (reply.error || !reply.data) co_return ShowStudentLoginWithError(Terms::labelError(), Terms::errorTryAgain());
  const bool isAccepted = reply.data->authenticated && reply.data->student;
  if (!isAccepted) {
    co_return ShowStudentLoginWithError(Terms::titleSessionExpired(), Terms::messageReenterParentEmailAndPassword(),
                                        ChoiceModal::TitleIcon::None);
  }

  const bool isFromOtherApp = link.route == Constants::deepLinkSwitchApp;
  if (isFromOtherApp && Family::ParentOfDevice()) {
    co_return co_await SignInOnFamilyDevice(reply.data->parent, *reply.data->student);
  }
  const bool isSignOn = link.route == Constants::deepLinkStudentSsoLogin;
  co_await loginStudent->ProceedWithLogin(reply.data->parent, *reply.data->student, isSignOn);
  if (isSignOn) AnalyticsManager::LogEvent("login_student_method", "login_method", "SSO");
}

// Signs in a child who comes from another app, as if they had tapped their tile, even if they aren't from this device's
// family. Otherwise, the device would forget the family, and its children would need the parent's password tomorrow.
// The other app's link names the child instead of the parent if that app seems to be offline, or if the child is a
// pupil.
Task<void> LoginNavigation::SignInOnFamilyDevice(std::optional<Parent> parent, Student child) {
  Family::StoreChild(parent, child);
  co_await studentTiles->ProceedWithLogin(parent, child);
}

// The link's API token proves who the child is, if it matches the one stored on this device. Then a dialog shows when
// they last worked on this device, and signs them in if they want to go on offline.
void LoginNavigation::LogStudentInOffline(const StudentLink& link) {
  const std::optional<Student> student = StudentDAO::Instance->GetStudentFromUsername(link.username);
  const bool isProven = student && !Chars::IsBlank(link.apiToken) && student->api_token == link.apiToken;
  if (!isProven) return ShowStudentLoginWithError(Terms::labelError(), Terms::errorTryAgain());

  const std::optional<Parent> parentOfDevice = Family::ParentOfDevice();
  if (!parentOfDevice) {
    ShowStudentLogin();
    return loginStudent->ShowLastOfflineWorkPopup(*student);
  }

  UserManager::parent = parentOfDevice;
  ShowFamilyTiles(*parentOfDevice);     // behind the dialog
  std::optional<Parent> parentOfChild;  // the child may be from another family
  if (student->family_id) parentOfChild = StudentDAO::Instance->GetParentFromFamilyId(*student->family_id);
  studentTiles->ShowLastOfflineWorkPopup(parentOfChild, *student);
}

// --- Signing in a parent

Task<void> LoginNavigation::LoginParentFromDeepLink() {
  const std::string request = std::exchange(AppDelegate::Instance->ssoRequestType, "");
  const ParentLink link = {.request = request,
                           .outcome = LinkParameter("auth"),
                           .userId = LinkParameter("user_id"),
                           .apiToken = LinkParameter("api_token")};
  const bool hasFailed = LinkParameter("error") == "1";
  const bool usesOtherMethod = LinkParameter("linking") == "1";  // the account was created in another way
  ProcessDeepLinkManager::Reset();

  if (hasFailed) co_return ShowStandardErrorMessage();
  if (link.request == "login" && link.outcome == "signup") co_return OfferToGetStarted();

  const bool hasAccount = !link.userId.empty() && !link.apiToken.empty();
  const bool isSignOnReply = hasAccount && !link.outcome.empty();
  if (isSignOnReply) co_await FinishParentSignOn(link);
  else if (usesOtherMethod) ExplainOtherSignUpMethod(link.request);
  else if (hasAccount) co_await LogInParentFromOtherApp(link.userId, link.apiToken);
  else ShowStandardErrorMessage();
}

void LoginNavigation::ExplainOtherSignUpMethod(const std::string& request) {
  if (request == "login") ShowLoginError("", Terms::messageSignedUpDifferentMethod());
  if (request == "signup") OfferToLogIn([this] { ShowParentLoginInsteadOfSignUp(); });
}

// Also remembers the parent, so that the next launch shows the family's tiles. Otherwise, a child would need the
// parent's password.
Task<void> LoginNavigation::LogInParentFromOtherApp(std::string userId, std::string apiToken) {
  const bool isLoggedIn = co_await AuthenticateAndLogInParent(userId, apiToken);
  if (isLoggedIn) StoredSettings::SetNumber("lastLoggedInUserID", UserManager::parent->id);
}

// Continues after the parent has logged in or signed up on the web page, which may not be what we sent them there for.
// If the app no longer knows what that was, does nothing, and the caller opens a login page.
Task<void> LoginNavigation::FinishParentSignOn(ParentLink link) {
  if (link.request == "login" && link.outcome == "login") {
    const bool isLoggedIn = co_await AuthenticateAndLogInParent(link.userId, link.apiToken);
    StoredSettings::SetText("lastLoginUsername", "");
    if (isLoggedIn) AnalyticsManager::LogEvent("login_parent_method", "login_method", "SSO");
  } else if (link.request == "signup" && link.outcome == "signup") {
    co_await FinishSignUp(link.userId, link.apiToken);
  } else if (link.request == "signup" && link.outcome == "login") {
    OfferToLogIn([this, link] { AuthenticateAndLogInParent(link.userId, link.apiToken); });
  }
}

void LoginNavigation::ShowParentLoginInsteadOfSignUp() {
  HideParentSignUpMethodView();
  parentLoginView->Show();
}

void LoginNavigation::OfferToGetStarted() {
  auto getStarted = [this] {
    const bool hasResumed = TryResumeGuest();
    if (hasResumed) return;
    ForgetUser();
    const Ref<SignUpManager> signUp = SignUpManager::Instance;
    signUp->Show(signUp->curriculumSelectionView);
  };
  choiceModal->ShowPopup({.title = "",
                          .message = Terms::messageDontHaveAccountGetStarted(),
                          .primaryLabel = Terms::buttonGetStarted(),
                          .secondaryLabel = Terms::buttonBack(),
                          .primaryButtonOnClick = {this, getStarted}});
}

void LoginNavigation::OfferToLogIn(std::function<void()> logIn) {
  choiceModal->ShowPopup({.title = "",
                          .message = Terms::messageAlreadyHaveAccount(),
                          .primaryLabel = Terms::labelLogin(),
                          .secondaryLabel = Terms::labelCreateNewAccount(),  // only closes the dialog
                          .primaryButtonOnClick = {this, std::move(logIn)}});
}

// Registers the child whose details were entered earlier, now that the parent has created an account on the web page.
Task<void> LoginNavigation::FinishSignUp(std::string userId, std::string apiToken) {
  ScopedLoadingOverlay cover;
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(
      userId, apiToken, BuildSettings::Instance->productId);
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->parent;
  if (!isAccepted) co_return ShowStandardErrorMessage();

  Family::Store(*reply.data->parent, reply.data->students);
  const auto registration =
      co_await RegistrationManager::RegisterHomeStudent(*reply.data->parent, StoredSettings::GetText("ChildFirstName"));
  if (registration.error) {
    co_return ShowLoginError(Terms::labelError(), RegistrationManager::MessageOf(registration.errorType));
  }

  if (getStartedView) getStartedView->object->Get<GetStarted>()->ResetProgress();  // deletes the stored answers
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "LinkParent"});
}
