// Opens another of our apps, and signs the same user in there.
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/UserManager.h"

// Returns true if this is a family's device, but the child isn't from that family. Then the link to the other app signs
// in the child instead of a parent.
static bool IsChildFromAnotherFamily() {
  const std::optional<Parent> parentOfDevice = Family::ParentOfDevice();
  if (!parentOfDevice) return false;
  return !UserManager::parent || UserManager::parent->family_id != parentOfDevice->family_id;
}

struct SwitchingUser {
  std::string userType;       // "parent" or "student"
  std::string userId = {};    // only for a parent
  std::string username = {};  // only for a student
  std::string apiToken = {};
};

// Returns the user whom the other app should sign in. Offline, that's the child, because the other app may know them
// already, but can't ask the backend for the parent.
static SwitchingUser FindSwitchingUser() {
  const bool isFamilySignedIn = StoredSettings::GetText("loginState") == "parent";
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  const bool signsInParent = isFamilySignedIn && isOnline && !IsChildFromAnotherFamily();
  if (!signsInParent) {
    const Student& student = *UserManager::student;
    return {.userType = "student", .username = student.username, .apiToken = student.api_token};
  }
  if (!UserManager::parent) return {.userType = "parent"};  // without an ID, the other app signs nobody in
  const Parent& parent = *UserManager::parent;
  return {.userType = "parent", .userId = std::to_string(parent.id), .apiToken = parent.api_token};
}

static std::string SignedInLinkTo(const std::string& bundleId) {
  const SwitchingUser user = FindSwitchingUser();
  const bool isParent = user.userType == "parent";
  const std::string identity =
      isParent ? "user_id=" + Web::Escape(user.userId) : "username=" + Web::Escape(user.username);
  return bundleId + "://" + Constants::deepLinkSwitchApp + "?user_type=" + user.userType + "&" + identity +
         "&api_token=" + Web::Escape(user.apiToken);
}

// Asks the web page around the app to open the other product, which isn't hosted next to this one.
static void AskHostPageToSwitchApp(const std::string& subject) {
  const SwitchingUser user = FindSwitchingUser();
  HandshakeManager::Instance->SwitchAppWrapper(user.username, user.apiToken, user.userId, user.userType, subject);
}

static void LogAppSwitch(const std::string& subject) {
  if (!BuildSettings::Instance->isDevelopmentEnabled) return;
  const std::string loginState = StoredSettings::GetText("loginState");
  Log::Info("* Switching to {} app", subject);
  Log::Info("* Login state: {}", loginState);
  Log::Info("* Switching to {} app as a {}", subject, loginState);
}

void MainMenuNavigation::SwitchApp(const std::string& subject) {
  const auto product = Constants::bundleIds.find(Util::GetProductIdFromName(subject));
  if (product == Constants::bundleIds.end() || !UserManager::student) return;
  LogAppSwitch(subject);
  if (switchAppModal) switchAppModal->ClosePopup(/*animate=*/false);
  AnalyticsManager::LogEvent("switch_app", "product", "Kelvra" + FirstToUpper(subject));

  const std::string& bundleId = product->second;
  const std::string program = "kelvra" + subject;
  const std::string storePage = "market://details?id=" + bundleId;
  const bool isInstalled = Siblings::IsInstalled(program);
  const bool hostPageSwitches = !isInstalled && HandshakeManager::Instance->receivedFunctionCallFromWeb;
  if (hostPageSwitches) return AskHostPageToSwitchApp(subject);

  bool isOpen = false;
  if (isInstalled) isOpen = Siblings::Open(program, SignedInLinkTo(bundleId));
  else isOpen = Util::OpenURL(storePage);
  if (!isOpen) OfferToInstall(storePage);  // otherwise, the tap would seem to do nothing
}

void MainMenuNavigation::OfferToInstall(std::string storePage) {
  choiceModal->ShowPopup({.title = Terms::unableToOpenAppTitle(),
                          .message = Terms::unableToOpenAppMessage(),
                          .primaryLabel = Terms::labelInstall(),
                          .primaryButtonOnClick = {this, [storePage] { Util::OpenURL(storePage); }}});
}
