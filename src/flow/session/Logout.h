// The sign-out button: asks first, saves, and opens the login scene. A parent stays signed in and sees the family's
// children.
//
//   <button component="Logout" click="ShowLogOutPopup" choiceModal="…" pinModalManager="…"/>
#pragma once

#include "engine/tasks/Task.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/ChoiceModal.h"

class Logout : public Component {
 public:
  Ref<ChoiceModal> choiceModal;
  Ref<PinModalManager> pinModalManager;

  void ShowLogOutPopup();
  Task<void> ProceedWithLogout();
  void LogClose();

  FIELDS(choiceModal, pinModalManager)
  ACTIONS(ShowLogOutPopup, ProceedWithLogout, LogClose)

 private:
  void AddUnsavedWorkWarning(ChoiceModal::Content& content, bool isOnline);
  void WarnOfLostWork(ChoiceModal::Content& content, bool canSignUp);
  void ConfirmLogout();
};
