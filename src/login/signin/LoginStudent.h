// The sign-in form for children. Offline, checks the password against the hash stored on this device.
#pragma once

#include <optional>
#include <string>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/tasks/Task.h"
#include "engine/ui/View.h"
#include "login/school/ClassCode.h"
#include "login/signin/RegionToggle.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/fields/PasswordTextInputField.h"

class LoginStudent : public Component {
 public:
  Ref<Button> backButton;
  Ref<CTAButton> loginButton;
  Ref<SceneObject> schoolEmailLink;  // only shown in the UK, or with a local test server
  Ref<CustomTextInputField> username;
  Ref<PasswordTextInputField> password;
  Ref<ChoiceModal> choiceModal;
  OptionalRef<ClassCode> classCode;
  Ref<RegionToggle> regionToggle;  // only shown in maths
  OptionalRef<View> classCodeView, schoolEmailView;
  Ref<View> loginView, studentLoginView;
  Ref<Text> lastSSOMessage;  // reminds a child who used to sign in with a third-party account
  bool classCodeEntry = false;
  bool IsAuthenticating = false;

  void ShowStudentLogin(bool fromClassCode);
  void StudentLoginOnClick();
  void AttemptLocalLogin();
  void ShowLastOfflineWorkPopup(const Student& student);
  // Completes a sign-in: stores the child, makes them the current child, and opens the main menu or the class code
  // form.
  Task<void> ProceedWithLogin(std::optional<Parent> parent, Student student, bool loggedInWithSso);

  void ContinueWithSsoPressedConfirmUser(const std::string& provider);  // "apple", "google" or "velmix"
  void ContinueWithSsoPressedWithoutConfirmUser(const std::string& provider);
  void SignInWithSchoolEmailOnClick();
  bool LoginButtonEnabled() const;
  void RegionChanged();

  void Awake() override;
  void Start() override;
  void Update() override;

  FIELDS(backButton, loginButton, schoolEmailLink, username, password, choiceModal, classCode, regionToggle,
         classCodeView, schoolEmailView, loginView, studentLoginView, lastSSOMessage)
  ACTIONS(ShowStudentLogin, StudentLoginOnClick, ContinueWithSsoPressedConfirmUser,
          ContinueWithSsoPressedWithoutConfirmUser, SignInWithSchoolEmailOnClick, RegionChanged)

 private:
  std::string abandonedUsername;

  void OnFieldChanged();
  void GoBack();
  void SelectTextIfLastUsername();
  Routine LogIn();  // cancelled when the user leaves the form
  void ShowFieldResults(bool authenticated);
  void ExplainRefusal();
  void ShowLoginError();
  void OnViewVisibilityChanged(float visibility);
  void ReturnToClassCode();
  void OpenMainMenu();
};
