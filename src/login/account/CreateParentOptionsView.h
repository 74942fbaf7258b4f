// Asks for the parent's email address, a password and consent to the terms, and creates the account. A pupil who
// already has an account is linked to the new parent. A guest becomes the parent's child.
#pragma once

#include <optional>

#include "engine/widgets/Toggle.h"
#include "login/RegistrationManager.h"
#include "login/signup/SignUpView.h"
#include "ui/fields/PasswordTextInputField.h"

class CreateParentOptionsView : public SignUpView {
 public:
  Ref<CustomTextInputField> emailInput;
  Ref<PasswordTextInputField> passwordInput;
  Ref<Text> termsText;
  Ref<Toggle> newsletterAgreementToggle, termsAgreementToggle;
  Vec2 inlineButtonPadding{20, 45};

  bool NextButtonEnabled() const override;
  std::string ParameterName() const override { return "create_parent_details_view"; }
  std::string ViewName() const override { return "Create Parent Details"; }

  void Initialise() override;
  void Show() override;
  void NextButtonOnClick() override;

  Task<void> CreateParentAndLinkStudent();
  Task<void> CreateStudentAndLinkParent();
  void LinkExternally(const std::string& externalLink);  // behind the parental gate

  FIELDS(emailInput, passwordInput, termsText, newsletterAgreementToggle, termsAgreementToggle)

 private:
  // The account that the parent has created or signed in to here. If a later step fails, the next try uses it again.
  std::optional<Parent> newParent;
  std::string newParentEmail;
  int entries = 0;  // counts the changes to the form and the presses of Next
  ResetOnCopy<bool> isChecking = false;

  bool IsNewParentForTypedEmail() const;
  void SetUpTermsText();
  void OnFieldChanged();
  void SetCheckboxColour(const Ref<Toggle>& toggle, const Color& colour);
  Task<void> ValidateAndSignUp();
  Task<FormValidation::FormValidationResponse> CheckEmailOrSignIn();
  Task<FormValidation::FormValidationResponse> SignInToExistingAccount();
  Task<bool> RegisterNewParent(bool linking);
  void ShowError(RegistrationManager::ErrorType type);
};
