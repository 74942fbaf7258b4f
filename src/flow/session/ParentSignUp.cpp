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
  const auto link = std::exchange(ProcessDeepLinkManager::parameters, {});
  ProcessDeepLinkManager::Reset();
  auto valueOf = [&](const char* name) { return link.contains(name) ? link.at(name) : ""; };

  if (valueOf("error") != "0") co_return ShowStandardErrorMessage();
  if (!link.contains("user_id") || !link.contains("api_token") || !link.contains("auth")) {
    if (valueOf("linking") != "1") co_return ShowStandardErrorMessage();
    co_return OfferToLogIn([] { SceneParameters::LoadScene("Login", {.navigatingFrom = "Results"}); });
  }
  // If the first try created the account but then failed, the web pages now report a login. Continue with the sign-up
  // anyway, because logging in would lose the child's work.
  const bool isSecondTry = valueOf("auth") == "login" && childlessParentId == valueOf("user_id");
  if (valueOf("auth") == "signup" || isSecondTry) {
    ssoRequestType.clear();  // ignore any further sign-up link, which would be somebody else's
    co_await FinishParentSignUp(valueOf("user_id"), valueOf("api_token"));
  } else if (valueOf("auth") == "login") {
    OfferToLogIn([this, link] {
      ProcessDeepLinkManager::route = ProcessDeepLinkManager::host = Constants::deepLinkParentSsoLogin;
      ProcessDeepLinkManager::parameters = link;
      ssoRequestType = "login";
      DetermineLoginState(true);
    });
  }
}

// --- A new parent

Task<void> AppDelegate::FinishParentSignUp(std::string userId, std::string apiToken) {
  ScopedLoadingOverlay cover({}, true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  childlessParentId = userId;
  const bool isChildHere = UserManager::student.has_value();
  auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(userId, apiToken,
                                                                                 BuildSettings::Instance->productId);
  if (reply.error || !reply.data || !reply.data->authenticated || !reply.data->parent) {
    co_return ShowStandardErrorMessage();
  }
  if (isChildHere && !UserManager::student) co_return;  // signed out in the meantime, so the work is gone
  const Parent parent = *reply.data->parent;
  Family::Store(parent, reply.data->students);
  // This includes pupils whose class has ended. Registering them would give them a second account.
  const bool isPupil = !UserManager::NoSchool() || (UserManager::HasAccount() && UserManager::NoParent());
  if (isPupil) co_await AssignParentToStudent(parent);
  else co_await RegisterChild(parent);
}

Task<void> AppDelegate::RegisterChild(Parent parent) {
  const std::string birthDate = StoredSettings::GetText("ChildDateOfBirth");
  const bool hasBirthDate = birthDate.find_first_not_of(" \t\n") != std::string::npos;
  auto reply = co_await AppHooks::RegisterHomeStudent(parent, StoredSettings::GetText("ChildFirstName"),
                                                      hasBirthDate ? std::optional(birthDate) : std::nullopt);
  if (!reply.error) co_return LoadLearningZone(parent);
  const bool isOffline = reply.errorType == RegistrationResponse::ErrorType::NoInternet;
  ShowError(Terms::labelError(),
            isOffline ? Terms::messageNotConnectedToInternet() : Terms::messageSomethingWentWrongPleaseTryAgain());
}

// --- A parent for a school pupil

Task<void> AppDelegate::AssignParentToStudent(Parent parent) {
  const int studentId = UserManager::student->id;
  auto reply = co_await NetworkManager::Instance->AssignParent(studentId, UserManager::student->api_token, {}, {},
                                                               parent.id, parent.api_token);
  if (reply.error || !reply.data) {
    co_return ShowError(Terms::labelError(), NetworkManager::Instance->internetIsAvailable
                                                 ? Terms::messageSomethingWentWrongPleaseTryAgain()
                                                 : Terms::messageNotConnectedToInternet());
  }
  if (!UserManager::student || UserManager::student->id != studentId) co_return;  // signed out in the meantime

  UserManager::LinkParentToStudent(*reply.data);
  AppHooks::RefreshParentDetails();
  AnalyticsManager::LogEvent("link_new_parent", "status", "Successful");
  LoadLearningZone(parent);
}

// --- Success and errors

void AppDelegate::LoadLearningZone(const std::optional<Parent>& parent) {
  childlessParentId.reset();
  StoredSettings::SetText("loginState", "parent");
  StoredSettings::SetText("lastLoginType", "parent");
  if (!parent) return ShowError(Terms::labelError(), Terms::messageSomethingWentWrongPleaseTryAgain());
  StoredSettings::SetNumber("lastLoggedInUserID", parent->id);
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
