// The older way to get started: a sign-up that the parent can resume, and a page for schools. Nothing opens it any
// more.
#pragma once

#include <string>
#include <vector>

#include "login/school/RegisterStudent.h"
#include "ui/adultcheck/ParentalGate.h"

class GetStarted : public Component {
 public:
  using Keys = std::vector<std::string>;

  Ref<ChoiceModal> choiceModal;
  Ref<ParentalGate> parentalGate;
  Ref<RegisterStudent> registerStudent;
  Ref<View> getStartedView, registerStudentView, parentLoginView;
  // The names of the settings that store the answers, for each step and for all steps together.
  Keys studentDetails1SettingKeys = {"ChildFirstName", "ChildDateOfBirth"};
  Keys studentDetails2SettingKeys = {"ChildCurriculum", "ChildUsage"};
  Keys parentDetailsSettingKeys = {"ParentFirstName", "ParentLastName", "ParentEmail"};
  Keys allSignUpSettingKeys;

  GetStarted();

  void GoToParentSignup();
  void GoToTeacherSignup();
  void ResumeSignup();
  void GoToRegisterStudentDetails1();
  void GoToRegisterStudentDetails1InProgress();
  void GoToRegisterStudentDetails2InProgress();
  void ResetProgress();  // deletes all stored answers

  void OnEnable() override;

  FIELDS(choiceModal, parentalGate, registerStudent, getStartedView, registerStudentView, parentLoginView)
  ACTIONS(GoToParentSignup, GoToTeacherSignup, ResetProgress)

 private:
  void SwitchToRegistration();
};

// Opens the sample questions or the placement test, depending on where the child came from. No scene uses it any more.
class SampleQuestions : public Component {
 public:
  Ref<Button> skipToCalibrationButton;
  Ref<View> sampleQuestionsView, calibrationView;

  void ShowSampleQuestions();
  void ShowCalibration();

  void Start() override;

  FIELDS(skipToCalibrationButton, sampleQuestionsView, calibrationView)
  ACTIONS(ShowSampleQuestions, ShowCalibration)
};
