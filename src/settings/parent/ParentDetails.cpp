#include "settings/parent/ParentDetails.h"

#include "flow/FlowConnections.h"
#include "localisation/Terms.h"
#include "settings/Dashboards.h"
#include "settings/GrownUpPassword.h"
#include "settings/Navbar.h"
#include "state/UserManager.h"

COMPONENT(ParentDetails)

void ParentDetails::Awake() {
  AppHooks::RefreshParentDetails = [self = Ref<ParentDetails>(this)] {
    if (!self || !UserManager::parent) return;
    self->UnlockTabsForNewParent();
    self->OnShow();
  };
}

// Unlocks all tabs for an adult who has created an account from these pages, because they have no PIN yet. But first
// checks that this tab was unlocked, because children can also get here, through an invitation to a challenge.
void ParentDetails::UnlockTabsForNewParent() {
  const LinkParentAccountModal& offer = *linkParentAccountModal;
  if (offer.unlockParent && tabLock->grownUpAuthenticated) offer.navbar->SetGrownUpAuthenticated(true);
}

void ParentDetails::OnShow() {
  const std::optional<Parent>& parent = UserManager::parent;
  linkedParentPanel->SetActive(parent.has_value());
  noParentPanel->SetActive(!parent);
  resetPassword->object->SetActive(parent.has_value());
  if (!parent) return linkParentAccountModal->ShowCreateOrLinkView(/*unlockParent=*/true);

  savedParentEmail = parent->email;
  savedParentFirstName = parent->first_name.value_or("");
  savedParentLastName = parent->last_name.value_or("");
  parentEmailText->SetText(savedParentEmail);
  parentFirstNameText->SetText(savedParentFirstName);
  parentLastNameText->SetText(savedParentLastName);
}

void ParentDetails::ShowParentDashboardOnClick() { pinModalManager->ShowWithLink(Dashboards::ParentLoginUrl()); }
void ParentDetails::ResetPasswordOnClick() { pinModalManager->ShowWithLink(Dashboards::PasswordResetUrl()); }

void ParentDetails::ShowVisitParentDashboardMessage() {
  yesOrNoPopup->ShowPopup({.message = Terms::messageTryVisitingParentDashboard(),
                           .yesButtonText = Terms::labelVisitDashboard(),
                           .noButtonText = Terms::labelBack(),
                           .yesButtonOnClick = {{this, [this] { ShowParentDashboardOnClick(); }}}});
}

void ParentDetails::ConfirmParentAccountDeletion() {
  const std::string verify = Terms::labelVerifyMyDetails();
  yesOrNoPopup->ShowPopup(
      {.message = Format(Terms::messageAccountDeletionConfirmationParent(), "<b>" + verify + "</b>"),
       .title = Terms::labelDeleteAccount(),
       .yesButtonText = verify,
       .noButtonText = Terms::labelGoBackToTheApp(),
       .yesButtonOnClick = {{this, [this] { NavigateToParentDelete(); }}}});
}

void ParentDetails::NavigateToParentDelete() {
  if (UserManager::parent) pinModalManager->ShowWithLink(Dashboards::ParentDeletionUrl(UserManager::parent->id));
}
