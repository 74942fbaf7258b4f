// The first scene in builds with access codes. Leads to the usual login scene, or signs a child in with a username and
// an access code. Such a sign-in isn't remembered at the next launch.
#pragma once

#include <optional>
#include <string>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/ui/View.h"
#include "engine/widgets/Toggle.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/fields/PasswordField.h"
#include "ui/forms/IdleTimer.h"

class AccessCodeLogin : public Component {
 public:
  Ref<TextField> username;
  Ref<PasswordField> accessCode;
  Ref<Text> usernameLabel, usernameErrorLabel, accessCodeLabel;
  Ref<OkPopup> okPopup;
  Ref<Toggle> parentalGateBypassToggle;  // for developers only
  Ref<View> loginView, proceedOrLoginView;
  std::string loginApiToken;  // sent with each login; always empty, because nothing sets it

  void LoginBackButtonPressed();
  void LoginWithAccessCodeButtonPressed();
  void ProceedButtonPressed();
  Task<void> LoginPressed();
  Task<void> ProceedWithLogin(std::optional<Parent> parent, Student student);

  void SetUsernameFieldToError(const std::string& message);
  void ClearUsernameFieldError();
  void SetPasswordFieldToError();
  void ClearPasswordFieldError();

  void Awake() override;
  void Start() override { LoginBackButtonPressed(); }
  void Update() override;

  FIELDS(username, accessCode, usernameLabel, usernameErrorLabel, accessCodeLabel, okPopup, parentalGateBypassToggle,
         loginView, proceedOrLoginView)
  ACTIONS(LoginBackButtonPressed, LoginWithAccessCodeButtonPressed, ProceedButtonPressed, LoginPressed)

 private:
  bool isAuthenticating = false;
  IdleTimer idleTimer;

  void SetUsernameErrorVisible(bool wrong);
  void SetAccessCodeErrorVisible(bool wrong);
};
