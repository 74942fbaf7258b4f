// Turns the code that a teacher gives out into a school and a class, on three pages: has the pupil an account, the
// code, the class that was found. A new pupil goes on to the registration; one who has logged in joins the class.
#pragma once

#include <cstdint>
#include <string>

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"
#include "login/school/SchoolForm.h"
#include "login/signin/RegionToggle.h"
#include "network/operations/BackendRecords.h"
#include "ui/fields/CustomTextInputField.h"
#include "ui/forms/LeftForm.h"

class RegisterStudent;

class ClassCode : public SchoolForm {
 public:
  Ref<RegionToggle> regionToggle;  // in maths
  Ref<Shadow> classInformationShadow;
  Ref<Text> classInformationText;
  Ref<UIRoundedRect> classInformationBackground;
  Ref<CustomTextInputField> classCode;
  Ref<RegisterStudent> registerStudent;
  Ref<View> accountSelection, enterClassCode, confirmClassCode;
  Ref<View> classCodeView, loginOrGetStartedView, registerStudentView;
  bool Initialised = false;
  // What the last code stood for.
  Json school;
  int32_t classId = 0;
  std::string className;

  void ShowAccountSelection();
  void ShowEnterClassCode(bool newStudent);
  Task<void> ValidateClassCode(bool newStudent);
  void ShowConfirmClassCode(bool newStudent);
  Task<void> JoinClass();
  static char32_t SetToUpper(char32_t addedChar);

  void Awake() override;
  void OnEnable() override;
  void Update() override;

  FIELDS(regionToggle, classInformationShadow, classInformationText, classInformationBackground, classCode,
         registerStudent, accountSelection, enterClassCode, confirmClassCode, classCodeView, loginOrGetStartedView,
         registerStudentView)
  ACTIONS(ShowEnterClassCode)

 private:
  int lookups = 0;  // only the answer to the newest counts
  bool isJoining = false;
  bool wasOffline = false;  // when it last asked
  LeftForm left;
  Task<GetDetailsFromClassCodeResponse> search;
  std::string searchedCode;

  void GoToRegistration();
};
