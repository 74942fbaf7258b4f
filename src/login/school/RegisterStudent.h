// Creates an account for a pupil whose class is known. Asks for their first name and date of birth, proposes a user
// name and password, which the pupil can change, and then signs them in.
//
// `registeringFrom` says where the pupil came from: "ClassCode", "StudentTiles", "SsoSignUp" or "GetStarted". Only
// pupils from "ClassCode" have a class, so only they get an account. At present, nothing else opens the form: the view
// that does so with "GetStarted" is never shown.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "login/parts/DateOfBirthPicker.h"
#include "login/school/ClassCode.h"
#include "network/operations/BackendRecords.h"
#include "ui/fields/PasswordTextInputField.h"
#include "ui/forms/FormValidation.h"

class RegisterStudent : public SchoolForm {
 public:
  Ref<ClassCode> classCode;
  Ref<DateOfBirthPicker> dateOfBirthPicker;
  Ref<Dictionaries> dictionaries;
  Ref<FormValidation> formValidation;
  Ref<TextField> dateOfBirthField;
  Ref<CustomTextInputField> firstNameField, usernameField;
  Ref<PasswordTextInputField> passwordField;
  Ref<Button> editPasswordButton, editUsernameButton;
  Ref<CTAButton> confirmDetailsButton;
  Ref<Text> passwordText, usernameText;  // the login details to register
  Ref<Shadow> loginDetailsShadow;
  Ref<UIRoundedRect> loginDetailsBackground;
  Ref<View> studentDetails, loginDetails, loginDetailsEdit;
  Ref<View> classCodeView, registerStudentView, studentTilesView;
  int32_t classId = 0;
  std::string className;
  Json school;
  std::optional<Parent> parent;  // the signed-in parent

  // --- The steps (RegisterStudent.cpp)
  void ShowStudentDetails(const std::string& registeringFrom);
  void ShowLoginDetails(const std::string& registeringFrom);
  void ShowLoginDetailsEdit(const std::string& registeringFrom);
  void GoToClassCodeEntry();
  void GoToStudentTiles();
  bool ValidateStudentDetails();
  void SaveStudentDetails();
  Task<bool> ValidateLoginDetails();

  // --- The account (PupilAccount.cpp)
  Task<std::string> InitialStudentUsername();  // returns an empty string if it finds no free one
  static std::string GenerateStudentPassword();
  Task<void> RegisterSchoolStudent(Callback<> callback);

  void Awake() override;
  void Start() override;

  FIELDS(classCode, dateOfBirthPicker, dictionaries, formValidation, dateOfBirthField, firstNameField, usernameField,
         passwordField, editPasswordButton, editUsernameButton, confirmDetailsButton, passwordText, usernameText,
         loginDetailsShadow, loginDetailsBackground, studentDetails, loginDetails, loginDetailsEdit, classCodeView,
         registerStudentView, studentTilesView)

 private:
  using NewAccount = BackendData::NewSchoolStudent;  // the ID and the token

  std::string origin;            // the `registeringFrom` of the current step
  bool isAwaitingReply = false;  // from the backend

  bool HasClass() const { return origin == "ClassCode"; }
  bool HasStudentDetails() const;
  void UpdateConfirmButton();
  void GoBackFromStudentDetails();
  Task<void> ConfirmStudentDetails();
  Task<void> ConfirmLoginDetails();
  Task<bool> IsProposedUsernameTaken();
  Student NewPupil() const;
  Task<std::optional<NewAccount>> CreateAccount(Student pupil, DateTime dateOfBirth);
  Task<void> ShowRegistrationError();
  Task<void> SignIn(Student student, DateTime dateOfBirth);
};
