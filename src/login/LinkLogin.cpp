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

// Returns true if this device started the sign-on, because then the link contains the `state` that we sent. Each state
// only works once.
static bool IsReplyToOurSignOn(const std::string& state) {
  const std::string expected = std::exchange(AppDelegate::Instance->ssoAuthState, "");
  return !expected.empty() && state == expected;
}

Task<void> LoginNavigation::LogStudentInFromDeepLink() {
  const StudentLink link = {ProcessDeepLinkManager::route.value_or(""), LinkParameter("username"),
                            LinkParameter("api_token"), LinkParameter("login_token")};
  const std::string error = LinkParameter("error"), errorType = LinkParameter("error_type"),
                    state = LinkParameter("state");
  ProcessDeepLinkManager::Reset();
  if (error == "1") {
    const bool isAdult = errorType == "USERTYPE";
    ShowStudentLoginWithError("", isAdult ? Terms::messageSsoErrorUserType() : Terms::messageSorryThereWasAnError());
  } else if (!link.loginToken.empty() && !IsReplyToOurSignOn(state)) {
    ShowStudentLoginWithError(Terms::labelError(), Terms::errorTryAgain());
  } else {
    co_await LogStudentIn(link);
  }
}

Task<void> LoginNavigation::LogStudentIn(StudentLink link) {
  ScopedLoadingOverlay cover;
  ScopedLoadingHold hold;  // keeps the loading overlay up, because this scene has only just been opened
  NetworkManager& backend = *NetworkManager::Instance;
  const int product = BuildSettings::Instance->productId;
  const auto reply =
      co_await (link.loginToken.empty() ? backend.AuthenticateStudent(link.username, product, {}, link.apiToken)
                                        : backend.AuthenticateStudentWithLoginToken(link.loginToken, product));
  if (reply.error && !NetworkManager::Instance->internetIsAvailable) {
    // Offline, the API token proves who the child is, if it matches the one stored on this device.
    const auto student = StudentDAO::Instance->GetStudentFromUsername(link.username);
    const bool isProven = student && !Chars::IsBlank(link.apiToken) && student->api_token == link.apiToken;
    if (!isProven) co_return ShowStudentLoginWithError(Terms::labelError(), Terms::errorTryAgain());
    if (const auto host = Family::ParentOfDevice()) {
      UserManager::parent = host;
      ShowFamilyTiles(*host);
      std::optional<Parent> parent;
      if (student->family_id) parent = StudentDAO::Instance->GetParentFromFamilyId(*student->family_id);
      co_return studentTiles->ShowLastOfflineWorkPopup(parent, *student);
    }
    ShowStudentLogin();
    loginStudent->ShowLastOfflineWorkPopup(*student);
  } else if (reply.error || !reply.data) {
    ShowStudentLoginWithError(Terms::labelError(), Terms::errorTryAgain());
  } else if (!reply.data->authenticated || !reply.data->student) {
    ShowStudentLoginWithError(Terms::titleSessionExpired(), Terms::messageReenterParentEmailAndPassword(),
                              ChoiceModal::TitleIcon::None);
  } else if (link.route == Constants::deepLinkSwitchApp && Family::ParentOfDevice()) {
    // On a family's device, treat this like a tap on a tile, even if the child isn't from that family. Otherwise, the
    // device would forget the family, and its children would need the parent's password tomorrow. The other app's link
    // names the child instead of the parent if that app seems to be offline, or if the child is a pupil.
    Student child = *reply.data->student;
    Family::StoreChild(reply.data->parent, child);
    co_await studentTiles->ProceedWithLogin(reply.data->parent, child);
  } else {
    const bool isSignOn = link.route == Constants::deepLinkStudentSsoLogin;
    co_await loginStudent->ProceedWithLogin(reply.data->parent, *reply.data->student, isSignOn);
    if (isSignOn) AnalyticsManager::LogEvent("login_student_method", "login_method", "SSO");
  }
}

// --- Signing in a parent

Task<void> LoginNavigation::LoginParentFromDeepLink() {
  const std::string userId = LinkParameter("user_id"), apiToken = LinkParameter("api_token"),
                    auth = LinkParameter("auth");
  const std::string error = LinkParameter("error"), linking = LinkParameter("linking");
  const std::string request = std::exchange(AppDelegate::Instance->ssoRequestType, "");
  ProcessDeepLinkManager::Reset();
  const bool hasAccount = !userId.empty() && !apiToken.empty();

  if (error == "1") {
    ShowStandardErrorMessage();
  } else if (request == "login" && auth == "signup") {
    OfferToGetStarted();
  } else if (!hasAccount || auth.empty()) {
    if (linking == "1") {
      if (request == "login") ShowLoginError("", Terms::messageSignedUpDifferentMethod());
      if (request == "signup")
        OfferToLogIn([this] {
          HideParentSignUpMethodView();
          parentLoginView->Show();
        });
    } else if (hasAccount) {
      // This link is from another of our apps. Remember the parent, so that the next launch shows the family's tiles.
      // Otherwise, a child would need the parent's password.
      if (co_await AuthenticateAndLogInParent(userId, apiToken))
        StoredSettings::SetNumber("lastLoggedInUserID", UserManager::parent->id);
    } else {
      ShowStandardErrorMessage();
    }
  } else if (request == "login" && auth == "login") {
    co_await AuthenticateAndLogInParent(userId, apiToken);
    StoredSettings::SetText("lastLoginUsername", "");
    AnalyticsManager::LogEvent("login_parent_method", "login_method", "SSO");
  } else if (request == "signup" && auth == "signup") {
    co_await FinishSignUp(userId, apiToken);
  } else if (request == "signup" && auth == "login") {
    OfferToLogIn([this, userId, apiToken] { AuthenticateAndLogInParent(userId, apiToken); });
  }
}

void LoginNavigation::OfferToGetStarted() {
  choiceModal->ShowPopup({.title = "",
                          .message = Terms::messageDontHaveAccountGetStarted(),
                          .primaryLabel = Terms::buttonGetStarted(),
                          .secondaryLabel = Terms::buttonBack(),
                          .primaryButtonOnClick = {this, [this] {
                                                     if (TryResumeGuest()) return;
                                                     ClearUserData();
                                                     const Ref<SignUpManager> signUp = SignUpManager::Instance;
                                                     signUp->Show(signUp->curriculumSelectionView);
                                                   }}});
}

void LoginNavigation::OfferToLogIn(std::function<void()> logIn) {
  choiceModal->ShowPopup({.title = "",
                          .message = Terms::messageAlreadyHaveAccount(),
                          .primaryLabel = Terms::labelLogin(),
                          .secondaryLabel = Terms::labelCreateNewAccount(),
                          .primaryButtonOnClick = {this, std::move(logIn)}});
}

// Registers the child whose details were entered earlier, now that the parent has created an account on the web page.
Task<void> LoginNavigation::FinishSignUp(std::string userId, std::string apiToken) {
  ScopedLoadingOverlay cover;
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(
      userId, apiToken, BuildSettings::Instance->productId);
  if (reply.error || !reply.data || !reply.data->authenticated || !reply.data->parent) {
    co_return ShowStandardErrorMessage();
  }
  Family::Store(*reply.data->parent, reply.data->students);
  const auto registration =
      co_await RegistrationManager::RegisterHomeStudent(*reply.data->parent, StoredSettings::GetText("ChildFirstName"));
  if (registration.error) {
    co_return ShowLoginError(Terms::labelError(), RegistrationManager::MessageOf(registration.errorType));
  }
  if (getStartedView) getStartedView->object->Get<GetStarted>()->ResetProgress();
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "LinkParent"});
}
