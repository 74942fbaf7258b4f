#include "login/getstarted/GetStarted.h"

#include <algorithm>

#include "core/Constants.h"
#include "engine/storage/StoredSettings.h"
#include "localisation/Terms.h"
#include "localisation/terms/school.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(GetStarted)
COMPONENT(SampleQuestions)

GetStarted::GetStarted() {
  for (const Keys& keys : {studentDetails1SettingKeys, studentDetails2SettingKeys, parentDetailsSettingKeys})
    allSignUpSettingKeys.insert(allSignUpSettingKeys.end(), keys.begin(), keys.end());
}

void GetStarted::OnEnable() { AnalyticsManager::ResetSignUpProgress(); }

void GetStarted::GoToParentSignup() {
  parentalGate->ShowWithAction({this, [this] { ResumeSignup(); }});
}

void GetStarted::GoToTeacherSignup() {
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  const std::string address = isInUS ? Constants::usTeacherSignupUrl() : Constants::teacherSignupUrl();
  parentalGate->ShowWithLink(address, {}, /*promptCreateParentAccountOnQuit=*/true);
}

static bool IsAnyStored(const GetStarted::Keys& keys) {
  return std::ranges::any_of(keys, [](const std::string& key) { return StoredSettings::Has(key); });
}

void GetStarted::ResumeSignup() {
  if (!IsAnyStored(allSignUpSettingKeys)) return GoToRegisterStudentDetails1();

  auto resume = [this] {  // only closes the dialog if just the parent's details are stored
    if (IsAnyStored(studentDetails2SettingKeys)) GoToRegisterStudentDetails2InProgress();
    else if (IsAnyStored(studentDetails1SettingKeys)) GoToRegisterStudentDetails1InProgress();
  };
  auto restart = [this] {
    ResetProgress();
    GoToRegisterStudentDetails1();
  };
  choiceModal->ShowPopup({.title = Terms::titleSignupInProgress(),
                          .message = Terms::labelStartedSigningUpBefore(),
                          .secondaryLabel = Terms::buttonSignUpStartAgain(),
                          .primaryButtonOnClick = {this, resume},
                          .secondaryButtonOnClick = {this, restart}});
}

void GetStarted::GoToRegisterStudentDetails1() {
  registerStudent->ShowStudentDetails("GetStarted");
  SwitchToRegistration();
}

void GetStarted::GoToRegisterStudentDetails1InProgress() {
  registerStudent->firstNameField->inputField->SetText(StoredSettings::GetText("ChildFirstName"));
  registerStudent->dateOfBirthPicker->Initialise(ParseDateTime(StoredSettings::GetText("ChildDateOfBirth")));
  GoToRegisterStudentDetails1();
}

void GetStarted::GoToRegisterStudentDetails2InProgress() {
  registerStudent->ShowLoginDetails("GetStarted");
  SwitchToRegistration();
}

void GetStarted::SwitchToRegistration() {
  registerStudentView->Show();
  getStartedView->Hide();
  parentLoginView->Hide();
}

void GetStarted::ResetProgress() {
  AnalyticsManager::ResetSignUpProgress();
  registerStudent->firstNameField->inputField->SetText("");
  registerStudent->dateOfBirthPicker->Initialise();
  for (const std::string& key : allSignUpSettingKeys) StoredSettings::Delete(key);
}

// --- SampleQuestions

void SampleQuestions::Start() {
  const std::string origin = SceneParameters::navigatingFrom;
  if (origin.empty()) return;  // keeps the view that the layout shows
  const bool isPupil = origin == "ClassCode";
  const bool isGettingStarted = origin == "GetStarted";
  if (!isPupil && !isGettingStarted) return ShowCalibration();

  skipToCalibrationButton->onClick.RemoveAllListeners();
  skipToCalibrationButton->onClick.Add(this, [this, isPupil] {
    if (isPupil) ShowCalibration();
    else SceneParameters::LoadScene("Login", {.navigatingFrom = "SampleQuestions"});
  });
  ShowSampleQuestions();
}

void SampleQuestions::ShowSampleQuestions() {
  sampleQuestionsView->Show();
  calibrationView->Hide();
}

void SampleQuestions::ShowCalibration() {
  sampleQuestionsView->Hide();
  calibrationView->Show();
}
