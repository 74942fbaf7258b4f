// The sign-out button: asks first, saves, and opens the login scene. A parent stays signed in and sees the family's
// children.
//
//   <button component="Logout" click="ShowLogOutPopup" choiceModal="…"/>
#pragma once

#include "engine/tasks/Task.h"
#include "ui/dialogs/ChoiceModal.h"

class Logout : public Component {
 public:
  Ref<ChoiceModal> choiceModal;

  void ShowLogOutPopup();
  Task<void> ProceedWithLogout();
  void LogClose();

  FIELDS(choiceModal)
  ACTIONS(ShowLogOutPopup, ProceedWithLogout, LogClose)

 private:
  void AddUnsavedWorkWarning(ChoiceModal::Content& content, bool isOnline);
  void WarnOfLostWork(ChoiceModal::Content& content, bool canSignUp);
};
