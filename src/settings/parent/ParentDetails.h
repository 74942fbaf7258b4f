// The tab with the parent's name and email address. It links to the parents' dashboard, where they can be changed. If
// there's no parent, it offers to create or link an account.
#pragma once

#include <string>

#include "settings/parent/LinkParentAccountModal.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/YesOrNoPopup.h"

class GrownUpPassword;

class ParentDetails : public Component {
 public:
  Ref<SceneObject> linkedParentPanel, noParentPanel;  // one of them is shown
  Ref<Button> resetPassword;
  Ref<Text> parentEmailText, parentFirstNameText, parentLastNameText;
  Ref<LinkParentAccountModal> linkParentAccountModal;
  Ref<PinModalManager> pinModalManager;
  Ref<YesOrNoPopup> yesOrNoPopup;
  Ref<GrownUpPassword> tabLock;  // on the tab's button
  std::string savedParentEmail, savedParentFirstName, savedParentLastName;

  void OnShow();
  void ShowParentDashboardOnClick();
  void ResetPasswordOnClick();
  void ShowVisitParentDashboardMessage();
  void ConfirmParentAccountDeletion();
  void NavigateToParentDelete();

  void Awake() override;

  FIELDS(linkedParentPanel, noParentPanel, resetPassword, parentEmailText, parentFirstNameText, parentLastNameText,
         linkParentAccountModal, pinModalManager, yesOrNoPopup, tabLock)
  ACTIONS(OnShow, ShowParentDashboardOnClick, ResetPasswordOnClick, ShowVisitParentDashboardMessage,
          ConfirmParentAccountDeletion)

 private:
  void UnlockTabsForNewParent();
};
