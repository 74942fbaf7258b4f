// Offers to create a parent account for the child, or to link an existing one by its email address and password. The
// offer, the form and the confirmation are three dialogs over one backdrop, shown one at a time.
#pragma once

#include "engine/tasks/Task.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/fields/PasswordTextInputField.h"

class Navbar;
class ParentDetails;

class LinkParentAccountModal : public ChoiceModal {
 public:
  Ref<ChoiceModal> linkExistingParentView, successfullyLinkedAccountView;
  Ref<CustomTextInputField> linkEmailInputField;
  Ref<PasswordTextInputField> linkPasswordInputField;
  Ref<Navbar> navbar;
  Ref<ParentDetails> parentDetails;
  bool unlockParent = false;  // if set, unlocks the tabs of the adults' pages at the end

  void ShowCreateOrLinkView(bool unlockParent);
  void ShowCreateAccountView();
  void ShowLinkExistingParentView();
  Task<void> LinkAccountOnClick();
  void ShowSuccessfullyLinkedAccountView();
  void ContinueWithApp();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  void Update() override { linkPasswordInputField->ClearIfAbandoned(isLinking); }

  FIELDS(linkExistingParentView, successfullyLinkedAccountView, linkEmailInputField, linkPasswordInputField, navbar,
         parentDetails)

 private:
  bool isLinking = false;

  void ShowCredentialsError(const std::string& message);
};
