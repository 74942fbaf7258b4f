#include "flow/session/Logout.h"

#include <algorithm>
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
#include "state/document/CurrentStateManager.h"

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
      .secondaryButtonOnClick = {this, [this] { ConfirmLogout(); }},
      .closeButtonOnClick = {this, [this] { LogClose(); }},
      .ignoreBackgroundOnClick = true};
  AddUnsavedWorkWarning(content, isOnline);
  choiceModal->ShowPopup(content);
  AnalyticsManager::LogEvent("logout_modal_open");
}

// Returns null if the child has no name yet.
static std::optional<std::string> NameOfChild() {
  const std::string name = UserManager::DisplayName();
  const bool isBlank = name.find_first_not_of(" \t\n") == std::string::npos;
  return isBlank ? std::nullopt : std::optional(name);
}

static bool IsSignUpComplete() {
  const bool isPupil = !UserManager::NoSchool();
  const bool hasAnsweredEverything = isPupil || !AppHooks::SignUpViewIsRequired();  // pupils aren't asked
  const bool hasName = NameOfChild().has_value();
  return hasName && hasAnsweredEverything;
}

// Changes the question if signing out would delete the child's work because they have no account, or if the app is
// offline. Online, children whose sign-up isn't complete are also asked to finish it first.
void Logout::AddUnsavedWorkWarning(ChoiceModal::Content& content, bool isOnline) {
  const bool willLoseWork = !UserManager::HasAccount();
  const bool shouldFinishSignUp = isOnline && !IsSignUpComplete();
  if (willLoseWork || shouldFinishSignUp) {
    return WarnOfLostWork(content, /*canSignUp=*/isOnline && Deployment::Get().hasAccounts);
  }
  if (isOnline) return;
  content.title = Terms::titleDeviceOffline();
  content.message = Terms::messageOfflineLogout();
}

void Logout::WarnOfLostWork(ChoiceModal::Content& content, bool canSignUp) {
  content.title = Terms::messageAreYouSureYouWantToSignOut();
  std::swap(content.primaryColour, content.secondaryColour);  // children press the coloured button, so it must be safe
  if (!canSignUp) {
    content.message = Terms::messageLogOutLosesWork();
    return;
  }

  const std::optional<std::string> name = NameOfChild();
  content.message = name ? Format(Terms::messageLogOutNoParentAccount(), *name) : Terms::messageLogOutNoAccount();
  auto signUp = [] {
    if (IsOnline()) AppHooks::ShowNextSignUpViewIfRequired();  // the connection may be gone by now
  };
  content.primaryButtonOnClick = {this, signUp};
}

// Returns true if a child has signed in on this device without a parent, as pupils do. The next pupil must be able to
// log a guest out, even if they can't read yet, or they couldn't get to their own work.
static bool IsUsedByPupils() {
  const auto children = StudentDAO::Instance->GetAllStudents();
  auto signsInAlone = [](const Student& child) {
    const bool hasTypedPassword = !child.password.empty();  // not after single sign-on or with an access code
    return !child.IsGuest() && (hasTypedPassword || !child.family_id);
  };
  return children && std::ranges::any_of(*children, signsInAlone);
}

// Logging out deletes a guest's work for good, and young children press every button. So this asks for somebody who can
// read, and tells them that the work will be lost.
void Logout::ConfirmLogout() {
  using State = CurrentStateManager;
  const bool hasDoneExercise = State::GetJsonProperty(StateKeys::lastExerciseCompletedTimestamp) != 0;
  const bool hasStars = State::GetJsonProperty(StateKeys::totalStarsEarned) > 0;  // maybe only from games
  const bool willLoseWork = UserManager::LearnsWithoutAccount() && (hasDoneExercise || hasStars);
  if (willLoseWork && !IsUsedByPupils()) {
    pinModalManager->ShowWithLockReason(Terms::messageLogOutLosesWork(), {this, [this] { ProceedWithLogout(); }},
                                        /*forceParentalGate=*/true);
  } else {
    ProceedWithLogout();
  }
}

void Logout::LogClose() { AnalyticsManager::LogEvent("logout_modal_close_button"); }

// --- Signing out

// Returns the parent who stays signed in on this device, so that the child's brothers and sisters don't need the
// parent's password. That's the parent of this device's family, even if the child belongs to another family by now.
static std::optional<Parent> ParentToKeepSignedIn() {
  const std::optional<Parent> parentOfDevice = Family::ParentOfDevice();
  const std::optional<Parent>& parentOfChild = UserManager::parent;
  if (!parentOfDevice) return parentOfChild;
  const bool isSameFamily = parentOfChild && parentOfChild->family_id == parentOfDevice->family_id;
  return isSameFamily ? parentOfChild : parentOfDevice;
}

Task<void> Logout::ProceedWithLogout() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Logout");
  AnalyticsManager::LogEvent("manual_logout");
  const std::vector<std::string> farewells = {Terms::loadingLogoutSeeYouSoon(), Terms::loadingLogoutSeeYouNextTime(),
                                              Terms::loadingLogoutGoodByeForNow()};
  ScopedLoadingOverlay cover({}, /*isModal=*/false, farewells);
  const bool isGuest = UserManager::student && UserManager::student->IsGuest();
  co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();

  const std::optional<Parent> parent = ParentToKeepSignedIn();
  const bool isFamilySignedIn = StoredSettings::GetText("loginState") == "parent";
  if (isFamilySignedIn && parent) {
    co_await AppDelegate::Instance->NullCurrentUserAsync(/*nullParent=*/false);
    UserManager::parent = parent;
    co_return LoadLoginScene({.parent = parent, .viewToShow = "studentTiles"});
  }

  co_await AppDelegate::Instance->NullCurrentUserAsync();
  constexpr int guestId = 0;
  if (isGuest) StudentDAO::Instance->DeleteStudentFromId(guestId);  // the next guest on this device starts from scratch
  StoredSettings::SetText("loginState", "none");
  LoadLoginScene();
}
