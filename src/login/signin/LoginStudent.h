// A child signs in with user name and password. Offline the password is checked against the digest on this device.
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
  Ref<SceneObject> schoolEmailLink;  // in the UK
  Ref<CustomTextInputField> username;
  Ref<PasswordTextInputField> password;
  Ref<ChoiceModal> choiceModal;
  Optional<ClassCode> classCode;
  Ref<RegionToggle> regionToggle;  // in maths
  Optional<View> classCodeView, schoolEmailView;
  Ref<View> loginView, studentLoginView;
  Ref<Text> lastSSOMessage;  // for a child who used to sign in with another account
  bool classCodeEntry = false;
  bool IsAuthenticating = false;

  void ShowStudentLogin(bool fromClassCode);
  void StudentLoginOnClick();
  void AttemptLocalLogin();
  void ShowLastOfflineWorkPopup(const Student& student);
  // Every sign-in of a child ends here: stores it, makes it the current one and opens the main menu.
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
  std::string nameOfWhoLeft;

  void FieldChanged();
  void SelectLastUsername();
  Routine LogIn();  // whoever leaves the form gives it up
  void MarkFields(bool authenticated);
  void ShowFailure();
  void FollowView(float visibility);
  void OpenMainMenu();
};
