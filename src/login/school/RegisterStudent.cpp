#include "login/school/RegisterStudent.h"

#include <algorithm>

#include "core/helpers/StringExtensions.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "login/RegistrationManager.h"
#include "login/signin/StudentTiles.h"
#include "state/SceneParameters.h"

COMPONENT(RegisterStudent)

// In Awake rather than Start, because the steps are set up before the view is first shown.
void RegisterStudent::Awake() {
  passwordText->SetText(GenerateStudentPassword());
  ApplyProductColours(*loginDetailsBackground, *loginDetailsShadow);
  SetUpPages({studentDetails, loginDetails, loginDetailsEdit});

  auto updateNextButton = [this] { nextButton->SetInteractable(HasStudentDetails()); };
  firstNameField->inputField->onChange.Add(this, [updateNextButton](const std::string&) { updateNextButton(); });
  dateOfBirthPicker->onChange.Add(this, updateNextButton);

  for (const Ref<Button>& edit : {editUsernameButton, editPasswordButton})
    edit->onClick.Add(this, [this] { ShowLoginDetailsEdit(origin); });
  for (const Ref<RichTextField>& field : {usernameField->inputField, passwordField->inputField})
    field->onChange.Add(this, [this](const std::string&) { UpdateConfirmButton(); });
  confirmDetailsButton->button->onClick.Add(this, [this] { ConfirmLoginDetails(); });
}

void RegisterStudent::Start() { dictionaries->LoadBadWords(/*loadForbiddenWords=*/true); }

// --- First name and birth date

void RegisterStudent::ShowStudentDetails(const std::string& registeringFrom) {
  origin = registeringFrom;
  SetUpButtons([this] { ConfirmStudentDetails(); }, [this] { GoBackFromStudentDetails(); }, HasStudentDetails(),
               /*showNextButton=*/true);
  ShowPage(studentDetails);
}

bool RegisterStudent::HasStudentDetails() const {
  return !Chars::IsBlank(firstNameField->inputField->GetText()) && dateOfBirthPicker->GetSelectedDate();
}

void RegisterStudent::GoBackFromStudentDetails() {
  firstNameField->NormalState(/*resetField=*/true);
  dateOfBirthPicker->Initialise();
  nextButton->SetInteractable(false);
  studentDetails->Hide();
  if (HasClass()) GoToClassCodeEntry();
  else GoToStudentTiles();
}

void RegisterStudent::GoToClassCodeEntry() {
  classCode->ShowEnterClassCode(/*newStudent=*/true);
  registerStudentView->Hide();
  classCodeView->Show();
}

void RegisterStudent::GoToStudentTiles() {
  if (!parent) return;
  const std::vector<Student> children = StudentDAO::Instance->GetAllStudentsInFamily(parent->family_id);
  studentTilesView->object->Get<StudentTiles>()->PopulateStudentTiles(Parent(*parent), children);
  registerStudentView->Hide();
  studentTilesView->Show();
}

bool RegisterStudent::ValidateStudentDetails() {
  const std::string name = Chars::Trim(firstNameField->inputField->GetText());  // as in the new account
  auto hasThatName = [&](const Student& child) { return RegistrationManager::IsNamed(child, name); };
  const bool isTaken =
      parent && std::ranges::any_of(StudentDAO::Instance->GetAllStudentsInFamily(parent->family_id), hasThatName);
  if (isTaken) {
    firstNameField->ErrorState(Format(Terms::messageXIsAreadyTakenPleaseChooseADifferentName(), name));
    return false;
  }
  const bool isBad = ContainsBadWord(name, dictionaries);
  if (isBad) firstNameField->ErrorState(Terms::errorLabelCantUseName());
  return !isBad;
}

Task<void> RegisterStudent::ConfirmStudentDetails() {
  if (isAwaitingReply || !HasStudentDetails()) co_return;
  const bool areValid = ValidateStudentDetails();
  if (!areValid) co_return;

  ScopedFlag busy(this, isAwaitingReply);
  ScopedLoadingOverlay cover({}, /*isModal=*/true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  const std::string freeUsername = co_await InitialStudentUsername();
  usernameText->SetText(usernameField->inputField->GetText());  // the last one we tried if none was free
  SaveStudentDetails();
  if (freeUsername.empty()) co_await ShowRegistrationError();
  else ShowLoginDetails(origin);
}

void RegisterStudent::SaveStudentDetails() {
  StoredSettings::SetText("ChildFirstName", firstNameField->inputField->GetText());
  if (const auto dateOfBirth = dateOfBirthPicker->GetSelectedDate())
    StoredSettings::SetText("ChildDateOfBirth", Culture::Invariant().FormatDate(*dateOfBirth, "yyyy-MM-dd"));
}

// --- User name and password

void RegisterStudent::ShowLoginDetails(const std::string& registeringFrom) {
  origin = registeringFrom;
  firstNameField->NormalState();

  auto next = [this] {
    if (!HasClass()) return;  // only pupils with a class get an account
    auto openMainMenu = [] { SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "ClassCode"}); };
    RegisterSchoolStudent({this, openMainMenu});
  };
  const bool isComplete = !usernameText->GetText().empty() && !passwordText->GetText().empty();
  SetUpButtons(next, [this] { ShowStudentDetails(origin); }, isComplete, /*showNextButton=*/true);
  ShowPage(loginDetails);
}

void RegisterStudent::ShowLoginDetailsEdit(const std::string& registeringFrom) {
  origin = registeringFrom;
  usernameField->inputField->SetText(usernameText->GetText());
  passwordField->inputField->SetText(passwordText->GetText());
  usernameField->NormalState();
  passwordField->NormalState();
  UpdateConfirmButton();

  // This page has a button of its own instead of Next.
  SetUpButtons({}, [this] { ShowLoginDetails(origin); }, /*nextButtonInteractable=*/false, /*showNextButton=*/false);
  ShowPage(loginDetailsEdit);
}

void RegisterStudent::UpdateConfirmButton() {
  confirmDetailsButton->SetInteractable(!usernameField->inputField->GetText().empty() &&
                                        !passwordField->inputField->GetText().empty());
}

Task<bool> RegisterStudent::ValidateLoginDetails() {
  const auto username = co_await formValidation->UsernameValidation(usernameField->inputField, dictionaries);
  if (!username.validated) {
    usernameField->ErrorState(username.message);
    co_return false;
  }
  usernameField->NormalState();

  const auto password = formValidation->StudentPasswordValidation(passwordField->inputField);
  if (!password.validated) passwordField->ErrorState(password.message);
  co_return password.validated;
}

Task<void> RegisterStudent::ConfirmLoginDetails() {
  if (isAwaitingReply) co_return;
  ScopedFlag busy(this, isAwaitingReply);

  // Remove the space that a tablet's keyboard adds after each word, because nobody would see it or write it down.
  for (const Ref<RichTextField>& field : {usernameField->inputField, passwordField->inputField})
    field->SetText(Chars::Trim(field->GetText()));
  const std::string checkedUsername = usernameField->inputField->GetText();
  const bool isValid = co_await ValidateLoginDetails();
  if (!isValid) co_return;
  // In the meantime, the pupil may have gone back or changed the name.
  const bool hasChanged = !loginDetailsEdit->IsShown() || usernameField->inputField->GetText() != checkedUsername;
  if (hasChanged) co_return;

  usernameText->SetText(checkedUsername);
  passwordText->SetText(passwordField->inputField->GetText());
  ShowLoginDetails(origin);
}
