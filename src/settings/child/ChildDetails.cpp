#include "settings/child/ChildDetails.h"

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "data/EncryptionManager.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/Chars.h"
#include "engine/values/DateTime.h"
#include "engine/values/culture/Culture.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "settings/Dashboards.h"
#include "settings/GrownUpPassword.h"
#include "settings/parent/ParentDetails.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ChildDetails)

namespace child_details {

CustomInputField& InputFieldOf(const Ref<TextField>& field) { return *field->object->Get<CustomInputField>(); }

// Returns the text if it has changed. An empty field keeps the saved value.
std::optional<std::string> Edit(const TextField& field, const std::string& saved = "") {
  if (Chars::IsBlank(field.GetText()) || field.GetText() == saved) return {};
  return field.GetText();
}

void ShowSaved(const Ref<TextField>& field) {
  field->Placeholder()->SetText(field->GetText());
  InputFieldOf(field).SaveState();
}

}  // namespace child_details

void ChildDetails::Start() {
  auto edited = [this] { saveButton->SetInteractable(true); };
  for (const Ref<TextField>& field : object->GetAllInSubtree<TextField>(true))
    field->onChange.Add(this, [edited](const std::string&) { edited(); });
  dateOfBirthPicker->onChange.Add(this, edited);
  schoolSearch->onPick.Add(this, edited);
  dictionaries->LoadBadWords(true);
}

// --- Showing

void ChildDetails::OnShow() {
  if (!UserManager::student) return;
  const Student& student = *UserManager::student;
  savedChildDateOfBirth = student.date_of_birth;
  savedChildFirstName = student.first_name.value_or("");
  savedChildLastName = student.last_name.value_or("");
  savedChildUsername = student.username;

  const std::optional<DateTime> dateOfBirth = ParseDateTime(savedChildDateOfBirth);
  InitInputField(childDateOfBirthInputField,
                 dateOfBirth ? DateOfBirthPicker::FormatMonthAndYear(*dateOfBirth) : savedChildDateOfBirth, true);
  dateOfBirthPicker->Initialise(dateOfBirth);
  childDateOfBirthInputField->SetText("");  // the saved date is in the placeholder, as in the other fields

  const bool isOwnAccount = !student.is_velmix_user;  // otherwise, the school manages these details
  InitInputField(childFirstNameInputField, savedChildFirstName, isOwnAccount);
  InitInputField(childLastNameInputField, savedChildLastName, isOwnAccount);
  InitInputField(childUsernameInputField, savedChildUsername, isOwnAccount);
  InitInputField(childPasswordInputField, "********", isOwnAccount);
  childUsernameInputField->object->Parent()->SetActive(isOwnAccount);
  childPasswordInputField->object->Parent()->SetActive(isOwnAccount);
  childPasswordInputField->ResetVisibility();
  InitSchoolAndClassFields();
  saveButton->SetInteractable(false);
}

void ChildDetails::InitInputField(const Ref<TextField>& field, const std::optional<std::string>& placeholderText,
                                  bool enabled) {
  const auto password = field->object->Get<PasswordField>();
  if (password) password->NormalState();
  else child_details::InputFieldOf(field).NormalState();
  field->SetText("");
  if (placeholderText) field->Placeholder()->SetText(*placeholderText);
  field->SetPressable(enabled);
  const Ref<SceneObject> fill = password ? password->fill : child_details::InputFieldOf(field).fieldFill;
  fill->Get<Graphic>()->SetColor(Color::Hex(enabled ? 0xFFFFFF : 0xD2D2D2));
}

void ChildDetails::InitSchoolAndClassFields() {
  schoolSearch->InitTargetField();
  InitInputField(childSchoolInputField, {}, true);
  std::vector<std::string> classes;
  for (const Student::Class& joined : UserManager::student->classes) classes.push_back(joined.name);
  schoolSearchButton->SetPressable(classes.empty());
  childClassField->SetActive(!classes.empty());
  childClassText->SetText(Chars::Join(classes, ", "));
}

// --- What has changed

std::optional<DateTime> ChildDetails::ChangedDateOfBirth() const {
  const std::optional<DateTime> picked = dateOfBirthPicker->GetSelectedDate();
  const std::optional<DateTime> saved = ParseDateTime(savedChildDateOfBirth);
  if (picked && saved && YearOf(*picked) == YearOf(*saved) && MonthOf(*picked) == MonthOf(*saved)) return {};
  return picked;
}

bool ChildDetails::UnsavedChanges() const {
  using child_details::Edit;
  if (!saveButton->Interactable()) return false;
  return Edit(*childPasswordInputField) || ChangedDateOfBirth() ||
         Edit(*childFirstNameInputField, savedChildFirstName) || Edit(*childLastNameInputField, savedChildLastName) ||
         Edit(*childUsernameInputField, savedChildUsername) || Edit(*childSchoolInputField);
}

// A refused name doesn't stop the other changes from being saved.
std::optional<std::string> ChildDetails::ValidateNameChange(const Ref<TextField>& field, const std::string& saved) {
  if (!child_details::Edit(*field, saved)) return {};
  const std::string name = Chars::Trim(field->GetText());
  if (!ContainsBadWord(name, dictionaries)) return name;
  child_details::InputFieldOf(field).ErrorState(Terms::errorLabelCantUseName());
  return {};
}

// Returns true if this child already has the username. On a slow network, an earlier attempt may have changed it,
// although the reply was lost.
static Task<bool> OwnsUsername(std::string username) {
  if (!UserManager::student) co_return false;
  const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
      username, BuildSettings::Instance->productId, {}, UserManager::student->api_token);
  co_return !reply.error && reply.data && reply.data->authenticated;
}

Task<std::optional<ChildDetails::Changes>> ChildDetails::ValidateChanges() {
  using namespace child_details;
  Changes changes;
  bool isRefused = false;
  changes.first_name = ValidateNameChange(childFirstNameInputField, savedChildFirstName);
  changes.last_name = ValidateNameChange(childLastNameInputField, savedChildLastName);
  // A child who signed up with a class code has one name, stored as both first and last name, so change both. If we
  // only corrected the first name from "mia" to "Mia", her class would see "Mia M", because the last name would still
  // be "mia".
  const bool hasOneName = savedChildLastName == savedChildFirstName && !Edit(*childLastNameInputField);
  if (hasOneName) changes.last_name = changes.first_name;

  // Remove the space that a phone's keyboard adds after each word, because nobody would see why the name is refused.
  childUsernameInputField->SetText(Chars::Trim(childUsernameInputField->GetText()));
  changes.username = Edit(*childUsernameInputField, savedChildUsername);
  if (changes.username) {
    const auto check = co_await formValidation->UsernameValidation(childUsernameInputField, dictionaries);
    isRefused = !check.validated;
    if (check.message == Terms::errorLabelUsernameInUse()) isRefused = !co_await OwnsUsername(*changes.username);
    if (isRefused) InputFieldOf(childUsernameInputField).ErrorState(check.message.value_or(""));
  }
  changes.password = Edit(*childPasswordInputField);
  if (formValidation->PasswordValidation(Ref<TextField>(childPasswordInputField)).validated) {
    childPasswordInputField->NormalState();
  } else {
    isRefused = true;
    childPasswordInputField->ErrorState();
    scrollView->SetVerticalPosition(0);  // the error message is below the last field
  }
  if (const auto dateOfBirth = ChangedDateOfBirth())
    changes.date_of_birth = Culture::Invariant().FormatDate(*dateOfBirth, "yyyy-MM-dd");
  if (Edit(*childSchoolInputField) && schoolSearch->currentSchool.locationID > 0)
    changes.school_id = schoolSearch->currentSchool.locationID;
  co_return isRefused ? std::nullopt : std::optional(changes);
}

// --- Saving

Task<void> ChildDetails::SaveButtonOnClick() {
  if (isSaving || !UserManager::student) co_return;
  const Student student = *UserManager::student;
  ScopedFlag busy(this, isSaving);
  ScopedLoadingOverlay cover({}, true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  const std::optional<Changes> changes = co_await ValidateChanges();
  if (!changes) co_return;
  if (!changes->first_name && !changes->last_name && !changes->username && !changes->password &&
      !changes->date_of_birth && !changes->school_id)
    co_return;

  const auto reply = co_await NetworkManager::Instance->UpdateMySettings(student.id, student.api_token, *changes);
  if (reply.error) {
    const bool isOnline = NetworkManager::Instance->internetIsAvailable;
    co_return okPopup->ShowPopup({.title = Terms::labelError(),
                                  .message = isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain()
                                                      : Terms::messageNotConnectedToInternet(),
                                  .error = true});
  }
  saveButton->SetInteractable(false);
  if (UserManager::student) ApplyChanges(*changes);
}

void ChildDetails::ApplyChanges(const Changes& changes) {
  using namespace child_details;
  using State = CurrentStateManager;
  Student& student = *UserManager::student;
  if (changes.first_name) {
    student.first_name = savedChildFirstName = *changes.first_name;
    State::SetJsonProperty(StateKeys::firstName, savedChildFirstName);
    ShowSaved(childFirstNameInputField);
    if (auto menu = object->GetInParents<MainMenuNavigation>()) menu->UpdateStudentNameUI();
  }
  if (changes.last_name) {
    student.last_name = savedChildLastName = *changes.last_name;
    State::SetJsonProperty(StateKeys::lastName, savedChildLastName);
    childLastNameInputField->SetText(savedChildLastName);  // may have changed together with the first name
    ShowSaved(childLastNameInputField);
  }
  if (changes.username) {
    // Otherwise, the login page would keep suggesting the old name, which no longer works.
    if (StoredSettings::GetText("lastLoginUsername") == student.username)
      StoredSettings::SetText("lastLoginUsername", *changes.username);
    student.username = savedChildUsername = *changes.username;
    State::SetJsonProperty(StateKeys::username, savedChildUsername);
    ShowSaved(childUsernameInputField);
  }
  if (changes.password) {
    student.password = EncryptionManager::GetHash(*changes.password);
    childPasswordInputField->SaveState();
  }
  if (changes.date_of_birth) {
    student.date_of_birth = savedChildDateOfBirth = *changes.date_of_birth;
    const int64_t seconds = ToUnixSeconds(*ParseDateTime(savedChildDateOfBirth));
    State::SetJsonProperty(StateKeys::dateOfBirth, std::to_string(seconds));
    ShowSaved(childDateOfBirthInputField);
    for (const Ref<SceneObject>& tab : lockedTabs) tab->Get<GrownUpPassword>()->ChangeLockedIconVisibility();
  }
  UserManager::SaveStudentSoon();
}

// --- Actions on the dashboard

void ChildDetails::ConfirmStudentAccountDeletion() {
  const std::string verify = Terms::labelVerifyMyDetails();
  choiceModal->ShowPopup(
      {.title = Terms::labelDeleteAccount(),
       .message = Format(Terms::messageAccountDeletionConfirmationStudent(), "<b>" + verify + "</b>"),
       .primaryLabel = verify,
       .secondaryLabel = Terms::labelGoBackToTheApp(),
       .primaryButtonOnClick = {this, [this] { NavigateToStudentDelete(); }}});
}

void ChildDetails::NavigateToStudentDelete() {
  if (UserManager::student) pinModalManager->ShowWithLink(Dashboards::StudentDeletionUrl(UserManager::student->id));
}

void ChildDetails::ShowVisitParentDashboardMessage() {
  if (UserManager::ChildAndParent()) {
    return choiceModal->ShowPopup(
        {.message = Terms::messageTryVisitingParentDashboard(),
         .primaryLabel = Terms::labelVisitDashboard(),
         .secondaryLabel = Terms::labelBack(),
         .primaryButtonOnClick = {this, [this] { pinModalManager->ShowWithLink(Dashboards::ParentLoginUrl()); }}});
  }
  choiceModal->ShowPopup(
      {.title = Terms::labelNoParentAccountLinked(),
       .message = Terms::messageSchoolInformationLinkAParent(),
       .primaryLabel = Terms::labelLinkAParent(),
       .secondaryLabel = Terms::labelGoBack(),
       .primaryButtonOnClick = {this, [this] { linkParentAccountModal->ShowCreateOrLinkView(true); }}});
}
