// A parent has made an account on the web pages and comes back by a link. The child who was being signed up gets
// registered; a school pupil who is signed in gets this parent.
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
  // Forgotten at once: the question below would come again each time the app is opened.
  const auto link = std::exchange(ProcessDeepLinkManager::parameters, {});
  ProcessDeepLinkManager::Reset();
  auto valueOf = [&](const char* name) { return link.contains(name) ? link.at(name) : ""; };

  if (valueOf("error") != "0") co_return ShowStandardErrorMessage();
  if (!link.contains("user_id") || !link.contains("api_token") || !link.contains("auth")) {
    if (valueOf("linking") != "1") co_return ShowStandardErrorMessage();
    co_return AskToLogIn([] { SceneParameters::LoadScene("Login", {.navigatingFrom = "Results"}); });
  }
  // The first try has made the account, so that the web pages know it by now. Logging in would drop the child's work.
  const bool isSecondTry = valueOf("auth") == "login" && parentWithoutChild == valueOf("user_id");
  if (valueOf("auth") == "signup" || isSecondTry) {
    ssoRequestType.clear();  // a second link is somebody else's
    co_await SignUpParent(valueOf("user_id"), valueOf("api_token"));
  } else if (valueOf("auth") == "login") {
    AskToLogIn([this, link] {
      ProcessDeepLinkManager::route = ProcessDeepLinkManager::host = Constants::deepLinkParentSsoLogin;
      ProcessDeepLinkManager::parameters = link;
      ssoRequestType = "login";
      DetermineLoginState(true);
    });
  }
}

// --- A new parent

Task<void> AppDelegate::SignUpParent(std::string userId, std::string apiToken) {
  LoadingCover cover({}, true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  parentWithoutChild = userId;
  const bool isChildHere = UserManager::student.has_value();
  auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(userId, apiToken,
                                                                                 BuildSettings::Instance->productId);
  if (reply.error || !reply.data || !reply.data->authenticated || !reply.data->parent) {
    co_return ShowStandardErrorMessage();
  }
  if (isChildHere && !UserManager::student) co_return;  // signed out meanwhile, and its work with it
  const Parent parent = *reply.data->parent;
  Family::Store(parent, reply.data->students);
  // A pupil whose class has ended stays one child, too.
  const bool isPupil = !UserManager::NoSchool() || (UserManager::HasAccount() && UserManager::NoParent());
  if (isPupil) co_await AssignParentToStudent(parent);
  else co_await RegisterChild(parent);
}

Task<void> AppDelegate::RegisterChild(Parent parent) {
  const std::string birthDate = StoredSettings::GetText("ChildDateOfBirth");
  const bool hasBirthDate = birthDate.find_first_not_of(" \t\n") != std::string::npos;
  auto reply = co_await HigherServices::RegisterHomeStudent(parent, StoredSettings::GetText("ChildFirstName"),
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
  if (!UserManager::student || UserManager::student->id != studentId) co_return;  // signed out meanwhile

  UserManager::TakeParent(*reply.data);
  HigherServices::RefreshParentDetails();
  AnalyticsManager::LogEvent("link_new_parent", "status", "Successful");
  LoadLearningZone(parent);
}

// --- The way on

void AppDelegate::LoadLearningZone(const std::optional<Parent>& parent) {
  parentWithoutChild.reset();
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

void AppDelegate::AskToLogIn(std::function<void()> logIn) {
  yesOrNoPopup->ShowPopup({.message = Terms::ssoAlreadyHaveAnAccount(),
                           .yesButtonText = Terms::labelLogin(),
                           .noButtonText = Terms::buttonBack(),
                           .yesButtonOnClick = {{this, std::move(logIn)}}});
}
