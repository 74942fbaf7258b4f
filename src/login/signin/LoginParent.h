// Signs parents in with an email address and password or a third-party account, then shows the family's children.
#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "engine/ui/View.h"
#include "login/signin/RegionToggle.h"
#include "login/signin/StudentTiles.h"
#include "ui/fields/PasswordTextInputField.h"

class LoginParent : public Component {
 public:
  Ref<Button> backButton;
  Ref<ChoiceModal> choiceModal;
  Ref<RegionToggle> regionToggle;  // only shown in maths
  Ref<StudentTiles> studentTiles;
  Ref<View> loginView;  // this form
  Ref<CustomTextInputField> email;
  Ref<PasswordTextInputField> password;
  Ref<CTAButton> loginButton;
  Ref<Text> lastSSOMessage;  // reminds a parent who used to sign in with a third-party account
  bool IsAuthenticating = false;

  static void ShowConnectionError(ChoiceModal& modal);  // says why the parent couldn't be signed in
  void ShowParentLogin();
  void ClearFields();
  void ParentLoginOnClick();
  void ForgottenPasswordOnClick();
  void ContinueWithSsoPressed(const std::string& provider);  // "apple" or "google"
  bool LoginButtonEnabled() const;

  void Awake() override;
  void Start() override;
  void OnEnable() override;
  void Update() override { password->ClearIfAbandoned(IsAuthenticating); }

  FIELDS(backButton, choiceModal, regionToggle, studentTiles, loginView, email, password, loginButton, lastSSOMessage)
  ACTIONS(ShowParentLogin, ParentLoginOnClick, ForgottenPasswordOnClick, ContinueWithSsoPressed)

 private:
  void OnFieldChanged();
  Routine LogIn();  // cancelled when the user leaves the form
  void ShowFamilyTiles(const Parent& parent, const std::optional<std::vector<Student>>& receivedStudents,
                       const std::string& emailAddress);
  void OnViewVisibilityChanged(float visibility);
};
