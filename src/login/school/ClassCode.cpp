#include "login/school/ClassCode.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"
#include "flow/SceneLoading.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "login/school/RegisterStudent.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/ColouredOverlay.h"

COMPONENT(ClassCode)

// In Awake, not Start, because a deep link may need `Initialised` while the view is still hidden.
void ClassCode::Awake() {
  classCode->inputField->SetCharacterFilter(this,
                                            [](const std::string&, int, char32_t typed) { return SetToUpper(typed); });
  classCode->inputField->onChange.Add(this,
                                      [this](const std::string& code) { nextButton->SetInteractable(!code.empty()); });
  ApplyProductColours(*classInformationBackground, *classInformationShadow);
  SetUpPages({accountSelection, enterClassCode, confirmClassCode});
  regionToggle->object->SetActive(BuildSettings::IsCurrentProduct(Constants::MATHS));
  Initialised = true;
}

// Restarts the sign-out timer, because logging in on the way here may have taken a while.
void ClassCode::OnEnable() {
  idleTimer = {};
  wasOffline = false;
}

// Signs out a pupil who has walked away. After logging in, pupils have 15 minutes, because they may have to wait for
// their classmates until the teacher gives out the code. But a pupil who was told that the app is offline may take
// another tablet. They only have a minute, so that the next pupil doesn't join the class as them.
void ClassCode::Update() {
  constexpr int untilAllAreHere = 900;  // seconds
  const int patience = wasOffline ? Constants::numberOfSecondsBeforeStudentIsLoggedOut : untilAllAreHere;
  if (!idleTimer.HasExpired(UserManager::student && !isJoining && !SceneParameters::sceneLoading, patience)) return;
  AppDelegate::Instance->NullCurrentUser();
  ShowAccountSelection();
}

char32_t ClassCode::SetToUpper(char32_t addedChar) {
  const std::u32string upper = Chars::ToCodePoints(Culture::Invariant().Upper(Chars::FromCodePoint(addedChar)));
  return upper.size() == 1 ? upper[0] : addedChar;
}

// --- The pages

void ClassCode::ShowAccountSelection() {
  auto leave = [this] {
    // A link may have led here from a family's tiles. Go back to them, because getting started on the first screen
    // would sign the family out.
    if (const auto parent = Family::ParentOfDevice()) {
      AppDelegate::Instance->NullCurrentUser(false);  // a child may have logged in on the way here
      UserManager::parent = parent;
      return LoadLoginScene({.parent = parent, .viewToShow = "studentTiles"});
    }
    accountSelection->Hide();
    classCodeView->Hide();
    loginOrGetStartedView->Show();
  };
  SetUpButtons({}, leave, false, false);
  ShowPage(accountSelection);
  AnalyticsManager::LogEvent("class_code_button_press");
}

void ClassCode::ShowEnterClassCode(bool newStudent) {
  ++lookups;
  classCode->NormalState(true);
  SetUpButtons([=, this] { ValidateClassCode(newStudent); }, [this] { ShowAccountSelection(); }, false, true);
  ShowPage(enterClassCode);
  if (newStudent) AnalyticsManager::LogEvent("select_content", "content_type", "Sign up - Let's Go");
}

Task<void> ClassCode::ValidateClassCode(bool newStudent) {
  const std::string code = classCode->inputField->GetText();
  if (code.empty()) co_return;
  const int lookup = ++lookups;
  // On a slow network, pupils tap again and again. If the same request is still running, wait for its reply.
  if (!search.IsRunning() || code != searchedCode) {
    searchedCode = code;
    search = NetworkManager::Instance->GetDetailsFromClassCode(code, BuildSettings::Instance->productId);
  }
  const auto reply = co_await search;
  if (lookup != lookups || !enterClassCode->IsShown()) co_return;
  // Restart the sign-out timer, because the reply may have taken a while. Pressing the button doesn't always restart
  // it: a click on a touchpad can be too short to count as a touch.
  idleTimer = {};
  wasOffline = !NetworkManager::Instance->internetIsAvailable;
  if (reply.error || !reply.data) {
    if (wasOffline) co_return ShowError(Terms::messageNotConnectedToInternet());
    co_return classCode->ErrorState(Terms::messagePleaseCheckYourClassCode());
  }

  ScopedLoadingOverlay cover;  // also keeps a second tap from reaching the next page
  const auto& found = reply.data->school;
  classId = reply.data->class_object.class_id;
  className = reply.data->class_object.class_name;
  school = Json::Object({{"ID", found.school_id},
                         {"CITY", found.city},
                         {"NAME", found.school_name},
                         {"POSTCODE", found.postcode},
                         {"LOCATIONID", found.school_id}});
  ShowConfirmClassCode(newStudent);
}

void ClassCode::ShowConfirmClassCode(bool newStudent) {
  auto next = [=, this] {
    if (newStudent) GoToRegistration();
    else JoinClass();
  };
  SetUpButtons(next, [this] { ShowAccountSelection(); }, true, true);
  classInformationText->SetText(className + "\n" + school.Get("NAME", "") + "\n" + school.Get("POSTCODE", ""));
  ShowPage(confirmClassCode);
}

// --- Joining the class

void ClassCode::GoToRegistration() {
  confirmClassCode->Hide();
  classCodeView->Hide();
  registerStudent->classId = classId;
  registerStudent->className = className;
  registerStudent->school = school;
  registerStudent->ShowStudentDetails("ClassCode");
  registerStudentView->Show();
}

Task<void> ClassCode::JoinClass() {
  using State = CurrentStateManager;
  if (isJoining || !UserManager::student) co_return;
  ScopedFlag busy(this, isJoining);
  ScopedLoadingOverlay cover;
  const int32_t schoolId = school.Get("ID", 0), product = BuildSettings::Instance->productId;
  UpdateMySettingsRequest::Settings settings;
  if (State::GetJsonProperty(StateKeys::schoolId.AsStored()).ToInt64() != schoolId) settings.school_id = schoolId;
  const bool isAboutNumbers = product == Constants::MATHS || product == Constants::TABLES;
  (isAboutNumbers ? settings.class_id_maths : settings.class_id_english) = classId;

  const auto reply = co_await NetworkManager::Instance->UpdateMySettings(UserManager::student->id,
                                                                         UserManager::student->api_token, settings);
  wasOffline = !NetworkManager::Instance->internetIsAvailable;
  if (reply.error || !UserManager::student) {
    // By the time the dialog is closed, the pupil may have been signed out.
    auto tryAgain = [this] { UserManager::student ? ShowEnterClassCode(false) : ShowAccountSelection(); };
    co_return ShowError(Terms::messageThereWasAProblemJoining(), {this, tryAgain});
  }

  StoreClass(school, className, classId);
  Student& student = *UserManager::student;
  student.school_name = school.Get("NAME", "");
  student.class_id = classId;
  student.class_name = className;
  student.classes = {{.id = classId, .name = className}};
  UserManager::SaveStudentOnDevice();
  SceneParameters::LoadScene("MainMenu");
  if (ColouredOverlay::Instance) ColouredOverlay::Instance->UpdateColor();
}
