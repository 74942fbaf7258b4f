// Continues when a parent has created an account on the web pages and comes back through a link. Registers the child
// who was signing up, or links the parent to the pupil who is signed in.
#include "core/BuildSettings.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

Task<void> AppDelegate::HandleParentSignUpDeepLink() {
  // Clear the link straight away. Otherwise, the question below would appear each time the app is opened.
  const std::map<std::string, std::string> link = std::exchange(ProcessDeepLinkManager::parameters, {});
  ProcessDeepLinkManager::Reset();

  auto valueOf = [&](const char* name) { return link.contains(name) ? link.at(name) : ""; };
  const std::string userId = valueOf("user_id");
  const std::string outcome = valueOf("auth");  // "login" or "signup", whichever the parent did on the web page
  const bool hasFailed = valueOf("error") != "0";
  const bool hasAccount = link.contains("user_id") && link.contains("api_token") && link.contains("auth");
  const bool usesOtherMethod = valueOf("linking") == "1";  // the account was created in another way

  if (hasFailed) co_return ShowStandardErrorMessage();
  if (!hasAccount && !usesOtherMethod) co_return ShowStandardErrorMessage();
  if (!hasAccount) co_return OfferToLogIn([] { SceneParameters::LoadScene("Login", {.navigatingFrom = "Results"}); });

  // If the first try created the account but then failed, the web pages now report a login. Continue with the sign-up
  // anyway, because logging in would lose the child's work.
  const bool isSecondTry = outcome == "login" && childlessParentId == userId;
  if (outcome == "signup" || isSecondTry) {
    ssoRequestType.clear();  // ignore any further sign-up link, which would be somebody else's
    co_await FinishParentSignUp(userId, valueOf("api_token"));
  } else if (outcome == "login") {
    OfferToLogIn([this, link] { LogInThroughLink(link); });
  }
}

// Follows the parent's link again, but as the reply to a login, so that the login scene signs them in.
void AppDelegate::LogInThroughLink(const std::map<std::string, std::string>& parameters) {
  ProcessDeepLinkManager::route = Constants::deepLinkParentSsoLogin;
  ProcessDeepLinkManager::host = Constants::deepLinkParentSsoLogin;
  ProcessDeepLinkManager::parameters = parameters;
  ssoRequestType = "login";
  DetermineLoginState(/*useDeepLinkManager=*/true);
}

static std::string FailureMessage(bool isOnline) {
  return isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain() : Terms::messageNotConnectedToInternet();
}

// --- A new parent

Task<void> AppDelegate::FinishParentSignUp(std::string userId, std::string apiToken) {
  ScopedLoadingOverlay cover({}, /*isModal=*/true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  childlessParentId = userId;
  const bool wasChildHere = UserManager::student.has_value();
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(
      userId, apiToken, BuildSettings::Instance->productId);
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->parent;
  if (!isAccepted) co_return ShowStandardErrorMessage();
  if (wasChildHere && !UserManager::student) co_return;  // signed out in the meantime, so the work is gone

  const Parent parent = *reply.data->parent;
  Family::Store(parent, reply.data->students);
  // This includes pupils whose class has ended. Registering them would give them a second account.
  const bool isPupil = !UserManager::NoSchool() || (UserManager::HasAccount() && UserManager::NoParent());
  if (isPupil) co_await AssignParentToStudent(parent);
  else co_await RegisterChild(parent);
}

Task<void> AppDelegate::RegisterChild(Parent parent) {
  std::optional<std::string> birthDate = StoredSettings::GetText("ChildDateOfBirth");
  const bool isBlank = birthDate->find_first_not_of(" \t\n") == std::string::npos;
  if (isBlank) birthDate.reset();

  const auto reply =
      co_await AppHooks::RegisterHomeStudent(parent, StoredSettings::GetText("ChildFirstName"), birthDate);
  if (!reply.error) co_return LoadLearningZone(parent);
  const bool isOnline = reply.errorType != RegistrationResponse::ErrorType::NoInternet;
  ShowError(Terms::labelError(), FailureMessage(isOnline));
}

// --- A parent for a school pupil

Task<void> AppDelegate::AssignParentToStudent(Parent parent) {
  const int studentId = UserManager::student->id;
  const auto reply =
      co_await NetworkManager::Instance->AssignParent(studentId, UserManager::student->api_token, /*parentEmail=*/{},
                                                      /*parentPassword=*/{}, parent.id, parent.api_token);
  if (reply.error || !reply.data) {
    co_return ShowError(Terms::labelError(), FailureMessage(NetworkManager::Instance->internetIsAvailable));
  }
  const bool isStillSignedIn = UserManager::student && UserManager::student->id == studentId;
  if (!isStillSignedIn) co_return;

  UserManager::LinkParentToStudent(*reply.data);
  AppHooks::RefreshParentDetails();
  AnalyticsManager::LogEvent("link_new_parent", "status", "Successful");
  LoadLearningZone(parent);
}

// --- Success and errors

void AppDelegate::LoadLearningZone(const Parent& parent) {
  childlessParentId.reset();
  StoredSettings::SetText("loginState", "parent");
  StoredSettings::SetText("lastLoginType", "parent");
  StoredSettings::SetNumber("lastLoggedInUserID", parent.id);
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "SocialSignup" + Scenes::Active()});
}

void AppDelegate::ShowStandardErrorMessage() { ShowError("", Terms::messageSorryThereWasAnError()); }

void AppDelegate::ShowError(const std::string& title, const std::string& message) {
  okPopup->ShowPopup({.title = title, .message = message, .error = true});
}

void AppDelegate::OfferToLogIn(std::function<void()> logIn) {
  yesOrNoPopup->ShowPopup({.message = Terms::ssoAlreadyHaveAnAccount(),
                           .yesButtonText = Terms::labelLogin(),
                           .noButtonText = Terms::buttonBack(),
                           .yesButtonOnClick = {{this, std::move(logIn)}}});
}
