// The older way to begin: a parent's sign-up that can be resumed, and the page for schools. No screen leads here now.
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
  // The stored answers of each step, and of all.
  Keys studentDetails1SettingKeys = {"ChildFirstName", "ChildDateOfBirth"};
  Keys studentDetails2SettingKeys = {"ChildCurriculum", "ChildUsage"};
  Keys parentDetailsSettingKeys = {"ParentFirstName", "ParentLastName", "ParentEmail"};
  Keys allSignUpSettingKeys;

  void GoToParentSignup();
  void GoToTeacherSignup();
  void ResumeSignup();
  void GoToRegisterStudentDetails1();
  void GoToRegisterStudentDetails1InProgress();
  void GoToRegisterStudentDetails2InProgress();
  void ResetProgress();

  void OnEnable() override { BeginSignUp(); }

  FIELDS(choiceModal, parentalGate, registerStudent, getStartedView, registerStudentView, parentLoginView)
  ACTIONS(GoToParentSignup, GoToTeacherSignup, ResetProgress)

 private:
  void BeginSignUp();
  void SwitchToRegistration();
};

// Opens with the sample questions or with the placement, by where the scene was entered from. No scene has it now.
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
