// The way to another product of the family, together with the user.
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/UserManager.h"

// A pupil who came from another product to a family's device. Neither family is handed on with it.
static bool IsVisitor() {
  const std::optional<Parent> host = Family::ParentOfDevice();
  return host && (!UserManager::parent || UserManager::parent->family_id != host->family_id);
}

// Without a connection the other product can't ask for the parent, but it may know the child.
static std::string LinkToSibling(const std::string& bundleId) {
  const std::string begin = bundleId + "://" + Constants::deepLinkSwitchApp;
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  if (StoredSettings::GetText("loginState") == "parent" && isOnline && !IsVisitor()) {
    const Parent parent = UserManager::parent.value_or(Parent());
    const std::string id = UserManager::parent ? std::to_string(parent.id) : "";
    return begin + "?user_type=parent&user_id=" + id + "&api_token=" + Web::Escape(parent.api_token);
  }
  const Student& student = *UserManager::student;
  return begin + "?user_type=student&username=" + Web::Escape(student.username) +
         "&api_token=" + Web::Escape(student.api_token);
}

static void LogSwitch(const std::string& subject) {
  if (!BuildSettings::Instance->isDevelopmentEnabled) return;
  const std::string loginState = StoredSettings::GetText("loginState");
  Log::Info("* Switching to {} app", subject);
  Log::Info("* Login state: {}", loginState);
  Log::Info("* Switching to {} app as a {}", subject, loginState);
}

void MainMenuNavigation::SwitchApp(const std::string& subject) {
  auto product = Constants::bundleIds.find(Util::GetProductIdFromName(subject));
  if (product == Constants::bundleIds.end() || !UserManager::student) return;
  LogSwitch(subject);
  if (switchAppModal) switchAppModal->ClosePopup(false);
  AnalyticsManager::LogEvent("switch_app", "product", "Kelvra" + FirstToUpper(subject));

  const std::string program = "kelvra" + subject, storePage = "market://details?id=" + product->second;
  const bool isOpen = Siblings::IsInstalled(program) ? Siblings::Open(program, LinkToSibling(product->second))
                                                     : Util::OpenURL(storePage);
  if (!isOpen) OfferToInstall(storePage);
}

void MainMenuNavigation::OfferToInstall(std::string storePage) {
  choiceModal->ShowPopup({.title = Terms::unableToOpenAppTitle(),
                          .message = Terms::unableToOpenAppMessage(),
                          .primaryLabel = Terms::labelInstall(),
                          .primaryButtonOnClick = {this, [storePage] { Util::OpenURL(storePage); }}});
}
