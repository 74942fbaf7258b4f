// The tab on which an adult changes the child's names, date of birth, school, username and password. Each field shows
// the saved value as its placeholder. Only changed values are sent.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/ui/ScrollView.h"
#include "login/parts/DateOfBirthPicker.h"
#include "network/operations/BackendRecords.h"
#include "settings/child/SchoolSearch.h"
#include "settings/parent/LinkParentAccountModal.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/fields/CustomInputField.h"
#include "ui/fields/PasswordField.h"

class ChildDetails : public Component {
 public:
  Ref<TextField> childDateOfBirthInputField, childFirstNameInputField, childLastNameInputField, childSchoolInputField,
      childUsernameInputField;
  Ref<PasswordField> childPasswordInputField;
  Ref<CTAButton> saveButton;
  Ref<Button> schoolSearchButton;
  std::vector<Ref<SceneObject>> lockedTabs;  // their locks may depend on the child's age
  Ref<SceneObject> childClassField;
  Ref<Text> childClassText;
  Ref<ScrollView> scrollView;
  Ref<ChoiceModal> choiceModal;
  Ref<OkPopup> okPopup;
  Ref<PinModalManager> pinModalManager;
  Ref<LinkParentAccountModal> linkParentAccountModal;
  Ref<DateOfBirthPicker> dateOfBirthPicker;
  Ref<Dictionaries> dictionaries;
  Ref<SchoolSearch> schoolSearch;
  Ref<FormValidation> formValidation;
  std::string savedChildDateOfBirth, savedChildFirstName, savedChildLastName, savedChildUsername;

  void OnShow();
  void InitInputField(const Ref<TextField>& field, const std::optional<std::string>& placeholderText, bool enabled);
  void InitSchoolAndClassFields();
  bool UnsavedChanges() const;
  Task<void> SaveButtonOnClick();

  void ConfirmStudentAccountDeletion();
  void NavigateToStudentDelete();
  void ShowVisitParentDashboardMessage();

  void Start() override;

  FIELDS(childDateOfBirthInputField, childFirstNameInputField, childLastNameInputField, childSchoolInputField,
         childUsernameInputField, childPasswordInputField, saveButton, schoolSearchButton, lockedTabs, childClassField,
         childClassText, scrollView, choiceModal, okPopup, pinModalManager, linkParentAccountModal, dateOfBirthPicker,
         dictionaries, schoolSearch, formValidation)
  ACTIONS(OnShow, SaveButtonOnClick, ConfirmStudentAccountDeletion, ShowVisitParentDashboardMessage)

 private:
  using Changes = UpdateMySettingsRequest::Settings;
  bool isSaving = false;

  void ShowDateOfBirth();
  void ShowAccountFields();
  std::optional<DateTime> ChangedDateOfBirth() const;  // returns a date only if the month or year has changed
  std::optional<std::string> ValidateNameChange(const Ref<TextField>& field, const std::string& saved);
  void ValidateNameChanges(Changes& changes);
  Task<bool> ValidateUsername(std::string username);
  bool ValidatePassword();
  Task<std::optional<Changes>> ValidateChanges();  // nullopt if the username or password was refused
  void ApplyChanges(const Changes& changes);
  void ApplyFirstName(const std::string& name);
  void ApplyLastName(const std::string& name);
  void ApplyUsername(const std::string& username);
  void ApplyDateOfBirth(const std::string& date);
  void ApplySchool(const std::string& name);
};
