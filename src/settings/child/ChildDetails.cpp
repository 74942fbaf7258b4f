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
std::optional<std::string> ChangedText(const TextField& field, const std::string& saved = "") {
  const std::string text = field.GetText();
  if (Chars::IsBlank(text) || text == saved) return {};
  return text;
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
  dictionaries->LoadBadWords(/*loadForbiddenWords=*/true);
}

// --- Showing

void ChildDetails::OnShow() {
  if (!UserManager::student) return;
  const Student& student = *UserManager::student;
  savedChildDateOfBirth = student.date_of_birth;
  savedChildFirstName = student.first_name.value_or("");
  savedChildLastName = student.last_name.value_or("");
  savedChildUsername = student.username;

  ShowDateOfBirth();
  ShowAccountFields();
  InitSchoolAndClassFields();
  saveButton->SetInteractable(false);
}

void ChildDetails::ShowDateOfBirth() {
  const std::optional<DateTime> dateOfBirth = ParseDateTime(savedChildDateOfBirth);
  const std::string dateText =
      dateOfBirth ? DateOfBirthPicker::FormatMonthAndYear(*dateOfBirth) : savedChildDateOfBirth;
  InitInputField(childDateOfBirthInputField, dateText, /*enabled=*/true);
  dateOfBirthPicker->Initialise(dateOfBirth);
  childDateOfBirthInputField->SetText("");  // the saved date is in the placeholder, as in the other fields
}

void ChildDetails::ShowAccountFields() {
  const bool isOwnAccount = !UserManager::student->is_velmix_user;  // otherwise, the school manages these details
  InitInputField(childFirstNameInputField, savedChildFirstName, isOwnAccount);
  InitInputField(childLastNameInputField, savedChildLastName, isOwnAccount);
  InitInputField(childUsernameInputField, savedChildUsername, isOwnAccount);
  InitInputField(childPasswordInputField, "********", isOwnAccount);
  childUsernameInputField->object->Parent()->SetActive(isOwnAccount);
  childPasswordInputField->object->Parent()->SetActive(isOwnAccount);
  childPasswordInputField->ResetVisibility();
}

void ChildDetails::InitInputField(const Ref<TextField>& field, const std::optional<std::string>& placeholderText,
                                  bool enabled) {
  Ref<SceneObject> fill;
  if (const auto password = field->object->Get<PasswordField>()) {
    password->NormalState();
    fill = password->fill;
  } else {
    CustomInputField& plain = child_details::InputFieldOf(field);
    plain.NormalState();
    fill = plain.fieldFill;
  }

  field->SetText("");
  if (placeholderText) field->Placeholder()->SetText(*placeholderText);
  field->SetPressable(enabled);
  fill->Get<Graphic>()->SetColor(Color::Hex(enabled ? 0xFFFFFF : 0xD2D2D2));
}

void ChildDetails::InitSchoolAndClassFields() {
  schoolSearch->InitTargetField();
  InitInputField(childSchoolInputField, {}, /*enabled=*/true);

  std::vector<std::string> classNames;
  for (const Student::Class& joined : UserManager::student->classes) classNames.push_back(joined.name);
  const bool hasClass = !classNames.empty();
  schoolSearchButton->SetPressable(!hasClass);
  childClassField->SetActive(hasClass);
  childClassText->SetText(Chars::Join(classNames, ", "));
}

// --- What has changed

std::optional<DateTime> ChildDetails::ChangedDateOfBirth() const {
  const std::optional<DateTime> picked = dateOfBirthPicker->GetSelectedDate();
  const std::optional<DateTime> saved = ParseDateTime(savedChildDateOfBirth);
  const bool isSameMonth = picked && saved && YearOf(*picked) == YearOf(*saved) && MonthOf(*picked) == MonthOf(*saved);
  return isSameMonth ? std::nullopt : picked;
}

bool ChildDetails::UnsavedChanges() const {
  using child_details::ChangedText;
  if (!saveButton->Interactable()) return false;
  return ChangedText(*childPasswordInputField) || ChangedDateOfBirth() ||
         ChangedText(*childFirstNameInputField, savedChildFirstName) ||
         ChangedText(*childLastNameInputField, savedChildLastName) ||
         ChangedText(*childUsernameInputField, savedChildUsername) || ChangedText(*childSchoolInputField);
}

// A refused name doesn't stop the other changes from being saved.
std::optional<std::string> ChildDetails::ValidateNameChange(const Ref<TextField>& field, const std::string& saved) {
  const bool hasChanged = child_details::ChangedText(*field, saved).has_value();
  if (!hasChanged) return {};
  const std::string name = Chars::Trim(field->GetText());
  if (ContainsBadWord(name, dictionaries)) {
    child_details::InputFieldOf(field).ErrorState(Terms::errorLabelCantUseName());
    return {};
  }
  return name;
}

bool ChildDetails::ValidatePassword() {
  const bool isGood = formValidation->PasswordValidation(Ref<TextField>(childPasswordInputField)).validated;
  if (isGood) {
    childPasswordInputField->NormalState();
  } else {
    childPasswordInputField->ErrorState();
    scrollView->SetVerticalPosition(0);  // the error message is below the last field
  }
  return isGood;
}

// Returns true if this child already has the username. On a slow network, an earlier attempt may have changed it,
// although the reply was lost.
static Task<bool> OwnsUsername(std::string username) {
  if (!UserManager::student) co_return false;
  const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
      username, BuildSettings::Instance->productId, {}, UserManager::student->api_token);
  co_return !reply.error && reply.data && reply.data->authenticated;
}

Task<bool> ChildDetails::ValidateUsername(std::string username) {
  const auto check = co_await formValidation->UsernameValidation(childUsernameInputField, dictionaries);
  const bool isTaken = check.refusal == FormValidation::Refusal::Taken;
  bool isGood = check.validated;
  if (isTaken) isGood = co_await OwnsUsername(username);
  if (!isGood) child_details::InputFieldOf(childUsernameInputField).ErrorState(check.message.value_or(""));
  co_return isGood;
}

void ChildDetails::ValidateNameChanges(Changes& changes) {
  changes.first_name = ValidateNameChange(childFirstNameInputField, savedChildFirstName);
  changes.last_name = ValidateNameChange(childLastNameInputField, savedChildLastName);
  // A child who signed up with a class code has one name, stored as both first and last name, so change both. If we
  // only corrected the first name from "mia" to "Mia", her class would see "Mia M", because the last name would still
  // be "mia".
  const bool hasOneName =
      savedChildLastName == savedChildFirstName && !child_details::ChangedText(*childLastNameInputField);
  if (hasOneName) changes.last_name = changes.first_name;
}

Task<std::optional<ChildDetails::Changes>> ChildDetails::ValidateChanges() {
  using child_details::ChangedText;
  Changes changes;
  ValidateNameChanges(changes);

  // Remove the space that a phone's keyboard adds after each word, because nobody would see why the name is refused.
  childUsernameInputField->SetText(Chars::Trim(childUsernameInputField->GetText()));
  changes.username = ChangedText(*childUsernameInputField, savedChildUsername);
  bool isUsernameGood = true;
  if (changes.username) isUsernameGood = co_await ValidateUsername(*changes.username);

  changes.password = ChangedText(*childPasswordInputField);
  const bool isPasswordGood = ValidatePassword();  // true if the field is empty, because the old password stays then

  if (const std::optional<DateTime> dateOfBirth = ChangedDateOfBirth())
    changes.date_of_birth = Culture::Invariant().FormatDate(*dateOfBirth, "yyyy-MM-dd");
  const bool hasPickedSchool = ChangedText(*childSchoolInputField) && schoolSearch->currentSchool.locationID > 0;
  if (hasPickedSchool) changes.school_id = schoolSearch->currentSchool.locationID;

  if (!isUsernameGood || !isPasswordGood) co_return std::nullopt;
  co_return changes;
}

// --- Saving

Task<void> ChildDetails::SaveButtonOnClick() {
  if (isSaving || !UserManager::student) co_return;
  const Student student = *UserManager::student;
  ScopedFlag busy(this, isSaving);
  ScopedLoadingOverlay cover({}, /*isModal=*/true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});

  const std::optional<Changes> changes = co_await ValidateChanges();
  if (!changes) co_return;
  const bool hasChanges = changes->first_name || changes->last_name || changes->username || changes->password ||
                          changes->date_of_birth || changes->school_id;
  if (!hasChanges) co_return;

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
  if (changes.first_name) ApplyFirstName(*changes.first_name);
  if (changes.last_name) ApplyLastName(*changes.last_name);
  if (changes.username) ApplyUsername(*changes.username);
  if (changes.password) {
    UserManager::student->password = EncryptionManager::GetHash(*changes.password);
    childPasswordInputField->SaveState();
  }
  if (changes.date_of_birth) ApplyDateOfBirth(*changes.date_of_birth);
  if (changes.school_id) ApplySchool(schoolSearch->currentSchool.schoolName);
  UserManager::SaveStudentSoon();
}

void ChildDetails::ApplyFirstName(const std::string& name) {
  savedChildFirstName = name;
  UserManager::student->first_name = name;
  CurrentStateManager::SetJsonProperty(StateKeys::firstName, name);
  child_details::ShowSaved(childFirstNameInputField);
  if (auto menu = object->GetInParents<MainMenuNavigation>()) menu->UpdateStudentNameUI();
}

void ChildDetails::ApplyLastName(const std::string& name) {
  savedChildLastName = name;
  UserManager::student->last_name = name;
  CurrentStateManager::SetJsonProperty(StateKeys::lastName, name);
  childLastNameInputField->SetText(name);  // may have changed together with the first name
  child_details::ShowSaved(childLastNameInputField);
}

void ChildDetails::ApplyUsername(const std::string& username) {
  Student& student = *UserManager::student;
  // Otherwise, the login page would keep suggesting the old name, which no longer works.
  const bool isSuggestedAtLogin = StoredSettings::GetText("lastLoginUsername") == student.username;
  if (isSuggestedAtLogin) StoredSettings::SetText("lastLoginUsername", username);

  savedChildUsername = username;
  student.username = username;
  CurrentStateManager::SetJsonProperty(StateKeys::username, username);
  child_details::ShowSaved(childUsernameInputField);
}

void ChildDetails::ApplyDateOfBirth(const std::string& date) {
  savedChildDateOfBirth = date;
  UserManager::student->date_of_birth = date;
  const int64_t seconds = ToUnixSeconds(*ParseDateTime(date));
  CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, std::to_string(seconds));
  child_details::ShowSaved(childDateOfBirthInputField);
  for (const Ref<SceneObject>& tab : lockedTabs) tab->Get<GrownUpPassword>()->ChangeLockedIconVisibility();
}

// Doesn't show a tick, which would cover the magnifying glass.
void ChildDetails::ApplySchool(const std::string& name) {
  UserManager::student->school_name = name;
  CurrentStateManager::SetJsonProperty(StateKeys::schoolName, name);
  childSchoolInputField->Placeholder()->SetText(name);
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
    auto openDashboard = [this] { pinModalManager->ShowWithLink(Dashboards::ParentLoginUrl()); };
    return choiceModal->ShowPopup({.message = Terms::messageTryVisitingParentDashboard(),
                                   .primaryLabel = Terms::labelVisitDashboard(),
                                   .secondaryLabel = Terms::labelBack(),
                                   .primaryButtonOnClick = {this, openDashboard}});
  }
  auto linkParent = [this] { linkParentAccountModal->ShowCreateOrLinkView(/*unlockParent=*/true); };
  choiceModal->ShowPopup({.title = Terms::labelNoParentAccountLinked(),
                          .message = Terms::messageSchoolInformationLinkAParent(),
                          .primaryLabel = Terms::labelLinkAParent(),
                          .secondaryLabel = Terms::labelGoBack(),
                          .primaryButtonOnClick = {this, linkParent}});
}
