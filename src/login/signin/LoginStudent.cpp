#include "login/signin/LoginStudent.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "data/EncryptionManager.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "flow/WebPages.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/RememberedPupil.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signin/OfflineLogin.h"
#include "login/signin/SignOnReminder.h"
#include "login/signin/WebSignUp.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/buttons/ScopedButtonLoading.h"

COMPONENT(LoginStudent)

// --- The form

// In Awake rather than Start, because the scene may open with this view.
void LoginStudent::Awake() {
  studentLoginView->onVisibility.Add(this, [this](float visibility) { OnViewVisibilityChanged(visibility); });
}

void LoginStudent::Start() {
  regionToggle->object->SetActive(BuildSettings::IsCurrentProduct(Constants::MATHS));
  RegionChanged();
  for (const Ref<CustomTextInputField>& field : {username, Ref<CustomTextInputField>(password)}) {
    field->inputField->onChange.Add(this, [this](const std::string&) { OnFieldChanged(); });
  }
  // Wait a frame, because the tap itself still places the caret.
  username->inputField->onSelect.Add(this, [this] { After(0, this, [this] { SelectTextIfLastUsername(); }); });
}

void LoginStudent::Update() {
  const bool wasAbandoned = password->ClearIfAbandoned(IsAuthenticating);
  if (wasAbandoned) abandonedUsername = username->inputField->GetText();
}

// Selects the previous pupil's name, so that the next pupil on a shared tablet can tap the field and just type.
void LoginStudent::SelectTextIfLastUsername() {
  const std::string& name = username->inputField->GetText();
  const bool isOfPreviousPupil = name == abandonedUsername || name == StoredSettings::GetText("lastLoginUsername");
  if (isOfPreviousPupil) username->inputField->Select(0, Chars::Length(name));
}

void LoginStudent::OnViewVisibilityChanged(float visibility) {
  AvatarMessageManager::UpdateForView(*studentLoginView, visibility, AvatarMessageManager::Type::WelcomeBack);
  if (studentLoginView->IsHiding()) regionToggle->ShowNormalState();
}

void LoginStudent::ShowStudentLogin(bool fromClassCode) {
  AnalyticsManager::LogEvent("login_view", "view_name", "Student Login");
  username->NormalState(/*resetField=*/true);
  password->NormalState(/*resetField=*/true);
  lastSSOMessage->object->SetActive(false);
  const bool wasStudentLast = StoredSettings::GetText("lastLoginType") == "student";
  if (wasStudentLast) username->inputField->SetText(StoredSettings::GetText("lastLoginUsername"));
  loginButton->SetInteractable(LoginButtonEnabled());

  classCodeEntry = fromClassCode;
  backButton->onClick.RemoveAllListeners();
  backButton->onClick.Add(this, [this] { GoBack(); });
}

void LoginStudent::GoBack() {
  const bool isFromClassCode = classCodeEntry && classCode && classCodeView;
  if (isFromClassCode) {
    classCode->ShowAccountSelection();
    classCodeView->Show();
  } else {
    loginView->Show();
  }
  studentLoginView->Hide();
}

void LoginStudent::OnFieldChanged() {
  if (!IsAuthenticating) loginButton->SetInteractable(LoginButtonEnabled());
}

bool LoginStudent::LoginButtonEnabled() const {
  return !username->inputField->GetText().empty() && !password->inputField->GetText().empty();
}

void LoginStudent::RegionChanged() {
  const bool isInUK = CurrentStateManager::UserRegion() == Constants::Region::UK;
  const bool isTestServer = BuildSettings::Instance->baseUrl == Constants::local().url;
  schoolEmailLink->SetActive(schoolEmailView && (isInUK || isTestServer));
}

void LoginStudent::ShowFieldResults(bool authenticated) {
  username->UpdateField(authenticated, Terms::incorrectUsernameOrPassword());
  password->UpdateField(authenticated, Terms::incorrectUsernameOrPassword());
  if (!authenticated) password->ReplaceOnNextInput();
}

// --- Signing in online

void LoginStudent::StudentLoginOnClick() {
  if (IsAuthenticating) return;
  AnalyticsManager::LogEvent("select_content", "content_type", "Log in - Let's Go");
  if (BuildSettings::Instance->forceLocalLogin) AttemptLocalLogin();
  else LogIn();
}

Routine LoginStudent::LogIn() {
  const std::string typedPassword = password->inputField->GetText();
  ScopedFlag busy(this, IsAuthenticating);
  ScopedButtonLoading loading(loginButton);
  const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
      username->inputField->GetText(), BuildSettings::Instance->productId, typedPassword, {});
  if (!studentLoginView->IsShown()) co_return;  // the form is fading out

  const bool isOffline = reply.error && !NetworkManager::Instance->internetIsAvailable;
  if (isOffline) co_return AttemptLocalLogin();
  if (reply.error || !reply.data) co_return ShowLoginError();
  const bool isAccepted = reply.data->authenticated && reply.data->student;
  ShowFieldResults(isAccepted);
  if (!isAccepted) co_return ExplainRefusal();

  Student student = *reply.data->student;
  student.password = EncryptionManager::GetHash(typedPassword);  // lets the child sign in offline
  co_await ProceedWithLogin(reply.data->parent, student, /*loggedInWithSso=*/false);
  AnalyticsManager::LogEvent("login_student_method", "login_method", "Username");
}

// Points out other causes than a wrong name or password: the wrong region, or an account without a password.
void LoginStudent::ExplainRefusal() {
  regionToggle->ShowErrorState();
  lastSSOMessage->object->SetActive(UsedSignOnLastTime("student"));
}

void LoginStudent::ShowLoginError() {
  choiceModal->ShowPopup({.title = Terms::messageCouldNotLogin(),
                          .message = Terms::messageAnErrorOccurredTryLoggingInAgain(),
                          .titleIcon = ChoiceModal::TitleIcon::Warning});
}

// --- Signing in offline

void LoginStudent::AttemptLocalLogin() {
  const auto student = StudentDAO::Instance->GetStudentFromUsername(username->inputField->GetText());
  // If the child has always come here from another of our apps, there's no password on this device to compare with.
  if (!student || student->password.empty()) {
    return choiceModal->ShowPopup({.title = Terms::titleDeviceOffline(),
                                   .message = Terms::messageOfflineNoUsernameStored(),
                                   .titleIcon = ChoiceModal::TitleIcon::Warning});
  }
  const bool isCorrect = EncryptionManager::VerifyHash(password->inputField->GetText(), student->password);
  ShowFieldResults(isCorrect);
  if (isCorrect) ShowLastOfflineWorkPopup(*student);
}

void LoginStudent::ShowLastOfflineWorkPopup(const Student& student) {
  std::optional<Parent> parent;
  if (student.family_id) parent = StudentDAO::Instance->GetParentFromFamilyId(*student.family_id);
  auto proceed = [this, parent, student] {
    UserManager::signedInOffline = true;
    ProceedWithLogin(parent, WithStoredClassId(student), /*loggedInWithSso=*/false);
  };
  ConfirmOfflineLogin(*choiceModal, student, {this, proceed});
}

// --- After signing in

// Returns true if the child belongs to the family that is signed in on this device. This happens if a teacher's link
// has led here from the family's tiles. Then the family stays signed in, or the other children would need the parent's
// password tomorrow.
static bool IsOnFamilyDevice(const Student& student) {
  const std::optional<Parent> parentOfDevice = Family::ParentOfDevice();
  return parentOfDevice && student.family_id && student.family_id == parentOfDevice->family_id;
}

Task<void> LoginStudent::ProceedWithLogin(std::optional<Parent> parent, Student student, bool loggedInWithSso) {
  // Stop if the login scene is loading again, because the main menu couldn't load then, and this child would be signed
  // in behind the login form. This happens if the laptop was closed during the request, and then opened by another
  // child.
  if (SceneParameters::sceneLoading) co_return;

  ScopedLoadingOverlay cover({}, /*isModal=*/false, LoadingIndicator::GetDefaultLearningZoneLoadingMessages(),
                             LoadingIndicator::GetRandomReadyToGoLoadingMessage());
  Family::StoreChild(parent, student);
  co_await UserManager::InitialiseParentAndStudent(parent, student);
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  if (IsOnFamilyDevice(student)) RememberedPupil::ClearSignUpAnswers();
  else RememberedPupil::Store(student, loggedInWithSso);

  const bool joinsClass = classCodeEntry && classCode;
  if (joinsClass) ReturnToClassCode();
  else OpenMainMenu();
}

void LoginStudent::ReturnToClassCode() {
  classCode->ShowEnterClassCode(/*newStudent=*/false);
  classCodeView->Show();
  studentLoginView->Hide();
}

void LoginStudent::OpenMainMenu() {
  const bool isNewWebSignUp = !WebSignUp::HasCurriculum() && !WebSignUp::HasWork();
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = isNewWebSignUp ? "WebSignUp" : "Login"});
}

// --- Signing in with other accounts

void LoginStudent::ContinueWithSsoPressedConfirmUser(const std::string& provider) {
  Util::ContinueWithSsoPressed(provider, /*confirmUser=*/true);
}

void LoginStudent::ContinueWithSsoPressedWithoutConfirmUser(const std::string& provider) {
  Util::ContinueWithSsoPressed(provider, /*confirmUser=*/false);
}

void LoginStudent::SignInWithSchoolEmailOnClick() {
  if (!schoolEmailView) return;
  schoolEmailView->Show();
  studentLoginView->Hide();
}
