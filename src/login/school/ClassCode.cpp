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

COMPONENT(ClassCode)

// In Awake, not Start, because a deep link may need `Initialised` while the view is still hidden.
void ClassCode::Awake() {
  auto toUpper = [](const std::string&, int, char32_t typed) { return SetToUpper(typed); };
  classCode->inputField->SetCharacterFilter(this, toUpper);
  auto updateNextButton = [this](const std::string& code) { nextButton->SetInteractable(!code.empty()); };
  classCode->inputField->onChange.Add(this, updateNextButton);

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
  constexpr int secondsUntilAllAreHere = 900;
  const int timeout = wasOffline ? Constants::numberOfSecondsBeforeStudentIsLoggedOut : secondsUntilAllAreHere;
  const bool isWaitingForPupil = UserManager::student && !isJoining && !SceneParameters::sceneLoading;
  const bool hasWalkedAway = idleTimer.HasExpired(isWaitingForPupil, timeout);
  if (!hasWalkedAway) return;

  AppDelegate::Instance->NullCurrentUser();
  ShowAccountSelection();
}

char32_t ClassCode::SetToUpper(char32_t addedChar) {
  const std::u32string upper = Chars::ToCodePoints(Culture::Invariant().Upper(Chars::FromCodePoint(addedChar)));
  return upper.size() == 1 ? upper[0] : addedChar;
}

// --- The pages

void ClassCode::ShowAccountSelection() {
  SetUpButtons({}, [this] { LeaveAccountSelection(); }, /*nextButtonInteractable=*/false, /*showNextButton=*/false);
  ShowPage(accountSelection);
  AnalyticsManager::LogEvent("class_code_button_press");
}

void ClassCode::LeaveAccountSelection() {
  // A link may have led here from a family's tiles. Go back to them, because getting started on the first screen would
  // sign the family out.
  if (const std::optional<Parent> parent = Family::ParentOfDevice()) {
    AppDelegate::Instance->NullCurrentUser(/*nullParent=*/false);  // a child may have logged in on the way here
    UserManager::parent = parent;
    return LoadLoginScene({.parent = parent, .viewToShow = "studentTiles"});
  }
  accountSelection->Hide();
  classCodeView->Hide();
  loginOrGetStartedView->Show();
}

void ClassCode::ShowEnterClassCode(bool newStudent) {
  ++lookups;  // ignores a reply that is still on its way
  classCode->NormalState(/*resetField=*/true);
  SetUpButtons([=, this] { ValidateClassCode(newStudent); }, [this] { ShowAccountSelection(); },
               /*nextButtonInteractable=*/false, /*showNextButton=*/true);
  ShowPage(enterClassCode);
  if (newStudent) AnalyticsManager::LogEvent("select_content", "content_type", "Sign up - Let's Go");
}

// On a slow network, pupils tap again and again. If the same request is still running, doesn't send another.
void ClassCode::StartSearch(const std::string& code) {
  if (search.IsRunning() && code == searchedCode) return;
  searchedCode = code;
  search = NetworkManager::Instance->GetDetailsFromClassCode(code, BuildSettings::Instance->productId);
}

void ClassCode::StoreFoundClass(const BackendData::GetDetailsFromClassCodeData& found) {
  classId = found.class_object.class_id;
  className = found.class_object.class_name;
  school = Json::Object({{"ID", found.school.school_id},
                         {"CITY", found.school.city},
                         {"NAME", found.school.school_name},
                         {"POSTCODE", found.school.postcode},
                         {"LOCATIONID", found.school.school_id}});
}

Task<void> ClassCode::ValidateClassCode(bool newStudent) {
  const std::string code = classCode->inputField->GetText();
  if (code.empty()) co_return;

  ++lookups;
  const int thisLookup = lookups;
  StartSearch(code);
  const auto reply = co_await search;
  if (lookups != thisLookup || !enterClassCode->IsShown()) co_return;

  // Restart the sign-out timer, because the reply may have taken a while. Pressing the button doesn't always restart
  // it: a click on a touchpad can be too short to count as a touch.
  idleTimer = {};
  wasOffline = !NetworkManager::Instance->internetIsAvailable;
  if (reply.error || !reply.data) {
    if (wasOffline) co_return ShowError(Terms::messageNotConnectedToInternet());
    co_return classCode->ErrorState(Terms::messagePleaseCheckYourClassCode());
  }

  ScopedLoadingOverlay cover;  // stays up for the length of its message, so a second tap can't reach the next page
  StoreFoundClass(*reply.data);
  ShowConfirmClassCode(newStudent);
}

void ClassCode::ShowConfirmClassCode(bool newStudent) {
  auto next = [=, this] {
    if (newStudent) GoToRegistration();
    else JoinClass();
  };
  SetUpButtons(next, [this] { ShowAccountSelection(); }, /*nextButtonInteractable=*/true, /*showNextButton=*/true);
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

// Returns the pupil's settings for joining this class. Each subject has a class of its own.
static UpdateMySettingsRequest::Settings SettingsToJoin(const Json& school, int32_t classId) {
  UpdateMySettingsRequest::Settings settings;
  const int32_t schoolId = school.Get("ID", 0);
  const bool isNewSchool = CurrentStateManager::GetJsonProperty(StateKeys::schoolId.AsStored()).ToInt64() != schoolId;
  if (isNewSchool) settings.school_id = schoolId;

  const int product = BuildSettings::Instance->productId;
  const bool isAboutNumbers = product == Constants::MATHS || product == Constants::TABLES;
  if (isAboutNumbers) settings.class_id_maths = classId;
  else settings.class_id_english = classId;
  return settings;
}

void ClassCode::StoreJoinedClass() {
  StoreClass(school, className, classId);
  Student& student = *UserManager::student;
  student.school_name = school.Get("NAME", "");
  student.class_id = classId;
  student.class_name = className;
  student.classes = {{.id = classId, .name = className}};
  UserManager::SaveStudentOnDevice();
}

Task<void> ClassCode::JoinClass() {
  if (isJoining || !UserManager::student) co_return;
  ScopedFlag busy(this, isJoining);
  ScopedLoadingOverlay cover;
  const auto reply = co_await NetworkManager::Instance->UpdateMySettings(
      UserManager::student->id, UserManager::student->api_token, SettingsToJoin(school, classId));
  wasOffline = !NetworkManager::Instance->internetIsAvailable;
  if (reply.error || !UserManager::student) {
    auto tryAgain = [this] {
      // By the time the dialog is closed, the pupil may have been signed out.
      if (UserManager::student) ShowEnterClassCode(/*newStudent=*/false);
      else ShowAccountSelection();
    };
    co_return ShowError(Terms::messageThereWasAProblemJoining(), {this, tryAgain});
  }

  StoreJoinedClass();
  SceneParameters::LoadScene("MainMenu");
}
