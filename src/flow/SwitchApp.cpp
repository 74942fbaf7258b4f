// Opens another of our apps, and signs the same user in there.
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/scenes/Platform.h"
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
  const std::optional<Parent> host = Family::ParentOfDevice();
  return host && (!UserManager::parent || UserManager::parent->family_id != host->family_id);
}

struct SwitchingUser {
  std::string userType, name, apiToken;  // for a parent, `name` is the ID
};

// Returns the user whom the other app should sign in. Offline, that's the child, because the other app may know them
// already, but can't ask the backend for the parent.
static SwitchingUser FindSwitchingUser() {
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  if (StoredSettings::GetText("loginState") == "parent" && isOnline && !IsChildFromAnotherFamily()) {
    if (!UserManager::parent) return {"parent"};
    return {"parent", std::to_string(UserManager::parent->id), UserManager::parent->api_token};
  }
  return {"student", UserManager::student->username, UserManager::student->api_token};
}

static std::string SignedInLinkTo(const std::string& bundleId) {
  const SwitchingUser user = FindSwitchingUser();
  return bundleId + "://" + Constants::deepLinkSwitchApp + "?user_type=" + user.userType +
         (user.userType == "parent" ? "&user_id=" : "&username=") + Web::Escape(user.name) +
         "&api_token=" + Web::Escape(user.apiToken);
}

// Asks the web page around the app to open the other product, which isn't hosted next to this one.
static void AskHostPageToSwitchApp(const std::string& subject) {
  const SwitchingUser user = FindSwitchingUser();
  const bool isParent = user.userType == "parent";
  HandshakeManager::Instance->SwitchAppWrapper(isParent ? "" : user.name, user.apiToken, isParent ? user.name : "",
                                               user.userType, subject);
}

static void LogAppSwitch(const std::string& subject) {
  if (!BuildSettings::Instance->isDevelopmentEnabled) return;
  const std::string loginState = StoredSettings::GetText("loginState");
  Log::Info("* Switching to {} app", subject);
  Log::Info("* Login state: {}", loginState);
  Log::Info("* Switching to {} app as a {}", subject, loginState);
}

void MainMenuNavigation::SwitchApp(const std::string& subject) {
  auto product = Constants::bundleIds.find(Util::GetProductIdFromName(subject));
  if (product == Constants::bundleIds.end() || !UserManager::student) return;
  LogAppSwitch(subject);
  if (switchAppModal) switchAppModal->ClosePopup(false);
  AnalyticsManager::LogEvent("switch_app", "product", "Kelvra" + FirstToUpper(subject));

  const std::string program = "kelvra" + subject, storePage = "market://details?id=" + product->second;
  if (!Siblings::IsInstalled(program) && HandshakeManager::Instance->receivedFunctionCallFromWeb)
    return AskHostPageToSwitchApp(subject);
  const bool isOpen = Siblings::IsInstalled(program) ? Siblings::Open(program, SignedInLinkTo(product->second))
                                                     : Util::OpenURL(storePage);
  if (!isOpen) OfferToInstall(storePage);
}

void MainMenuNavigation::OfferToInstall(std::string storePage) {
  choiceModal->ShowPopup({.title = Terms::unableToOpenAppTitle(),
                          .message = Terms::unableToOpenAppMessage(),
                          .primaryLabel = Terms::labelInstall(),
                          .primaryButtonOnClick = {this, [storePage] { Util::OpenURL(storePage); }}});
}
