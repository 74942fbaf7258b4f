// Finds the school and class for a teacher's class code. Its pages ask whether the pupil has an account, ask for the
// code, and show the class that was found. Then new pupils register, and pupils who have logged in join the class.
#pragma once

#include <cstdint>
#include <string>

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"
#include "login/school/SchoolForm.h"
#include "login/signin/RegionToggle.h"
#include "network/operations/BackendRecords.h"
#include "ui/fields/CustomTextInputField.h"
#include "ui/forms/IdleTimer.h"

class RegisterStudent;

class ClassCode : public SchoolForm {
 public:
  Ref<RegionToggle> regionToggle;  // only shown in maths
  Ref<Shadow> classInformationShadow;
  Ref<Text> classInformationText;
  Ref<UIRoundedRect> classInformationBackground;
  Ref<CustomTextInputField> classCode;
  Ref<RegisterStudent> registerStudent;
  Ref<View> accountSelection, enterClassCode, confirmClassCode;
  Ref<View> classCodeView, loginOrGetStartedView, registerStudentView;
  bool Initialised = false;
  // The school and class for the last code.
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
  int lookups = 0;  // only the reply to the latest one counts
  bool isJoining = false;
  bool wasOffline = false;  // at the last request
  IdleTimer idleTimer;
  Task<GetDetailsFromClassCodeResponse> search;
  std::string searchedCode;

  void LeaveAccountSelection();
  void StartSearch(const std::string& code);
  void StoreFoundClass(const BackendData::GetDetailsFromClassCodeData& found);
  void GoToRegistration();
  void StoreJoinedClass();
};
