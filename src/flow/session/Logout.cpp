#include "flow/session/Logout.h"

#include <utility>

#include "core/Deployment.h"
#include "core/helpers/StringExtensions.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "flow/SceneLoading.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "localisation/terms/login.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/UserManager.h"

COMPONENT(Logout)

// --- The question. Only the secondary button signs out.

static bool IsOnline() { return NetworkManager::Instance && NetworkManager::Instance->internetIsAvailable; }

void Logout::ShowLogOutPopup() {
  const bool isOnline = IsOnline();
  ChoiceModal::Content content = {
      .title = FirstToUpper(Terms::labelSignOut()),
      .message = Terms::messageAreYouSureYouWantToSignOut(),
      .primaryLabel = isOnline ? Terms::labelNoStaySignedIn() : Terms::labelStayLoggedIn(),
      .secondaryLabel = isOnline ? Terms::labelYesSignOut() : FirstToUpper(Terms::buttonLogOut()),
      .primaryColour = CTAButton::ColourTheme::White,
      .secondaryColour = CTAButton::ColourTheme::Blue,
      .primaryButtonOnClick = {this, [] { AnalyticsManager::LogEvent("logout_modal_close_primary"); }},
      .secondaryButtonOnClick = {this, [this] { ProceedWithLogout(); }},
      .closeButtonOnClick = {this, [this] { LogClose(); }},
      .ignoreBackgroundOnClick = true};
  AddUnsavedWorkWarning(content, isOnline);
  choiceModal->ShowPopup(content);
  AnalyticsManager::LogEvent("logout_modal_open");
}

// Changes the question if signing out would delete the child's work because they have no account, or if the app is
// offline.
void Logout::AddUnsavedWorkWarning(ChoiceModal::Content& content, bool isOnline) {
  const std::string name = UserManager::DisplayName();
  const bool hasName = name.find_first_not_of(" \t\n") != std::string::npos;
  const bool owesSignUp = UserManager::NoSchool() && AppHooks::SignUpViewIsRequired();  // never true for pupils
  if (UserManager::HasAccount() && (!isOnline || (hasName && !owesSignUp))) {
    if (isOnline) return;
    content.title = Terms::titleDeviceOffline();
    content.message = Terms::messageOfflineLogout();
    return;
  }
  content.title = Terms::messageAreYouSureYouWantToSignOut();
  std::swap(content.primaryColour, content.secondaryColour);  // children press the coloured button, so it must be safe
  const bool canSignUp = isOnline && Deployment::Get().hasAccounts;
  if (!canSignUp) {
    content.message = Terms::messageLogOutLosesWork();
    return;
  }
  content.message = hasName ? Format(Terms::messageLogOutNoParentAccount(), name) : Terms::messageLogOutNoAccount();
  auto signUp = [] {
    if (IsOnline()) AppHooks::ShowNextSignUpViewIfRequired();  // the connection may be gone by now
  };
  content.primaryButtonOnClick = {this, signUp};
}

void Logout::LogClose() { AnalyticsManager::LogEvent("logout_modal_close_button"); }

// --- Signing out

// Returns the parent who stays signed in on this device, so that the child's brothers and sisters don't need the
// parent's password. That's the parent of this device's family, even if the child belongs to another family by now.
static std::optional<Parent> ParentToKeepSignedIn() {
  const std::optional<Parent> known = Family::ParentOfDevice();
  const std::optional<Parent>& current = UserManager::parent;
  return known && (!current || current->family_id != known->family_id) ? known : current;
}

Task<void> Logout::ProceedWithLogout() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Logout");
  AnalyticsManager::LogEvent("manual_logout");
  ScopedLoadingOverlay cover(
      {}, false,
      {Terms::loadingLogoutSeeYouSoon(), Terms::loadingLogoutSeeYouNextTime(), Terms::loadingLogoutGoodByeForNow()});
  const bool isGuest = UserManager::student && UserManager::student->IsGuest();
  co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();

  const std::optional<Parent> parent = ParentToKeepSignedIn();
  if (StoredSettings::GetText("loginState") == "parent" && parent) {
    co_await AppDelegate::Instance->NullCurrentUserAsync(false);
    UserManager::parent = parent;
    co_return LoadLoginScene({.parent = parent, .viewToShow = "studentTiles"});
  }
  co_await AppDelegate::Instance->NullCurrentUserAsync();
  // The next guest on this device starts from scratch.
  if (isGuest) StudentDAO::Instance->DeleteStudentFromId(0);
  StoredSettings::SetText("loginState", "none");
  LoadLoginScene();
}
