#include "learningzone/placement/CalibrationDateOfBirth.h"

#include "core/helpers/StringExtensions.h"
#include "engine/storage/StoredSettings.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(CalibrationDateOfBirth)

void CalibrationDateOfBirth::Show() {
  const Student child = UserManager::student.value_or(Student());
  const bool hasDate = !child.date_of_birth.empty();
  const std::string storedDate = hasDate ? child.date_of_birth : StoredSettings::GetText("ChildDateOfBirth");
  // If no date is stored, keep the one that was picked here before.
  const std::optional<DateTime> date = ParseDateTimeExact(storedDate, "yyyy-MM-dd");
  if (date && dateOfBirthPicker->IsSelectable(*date)) dateOfBirthPicker->Initialise(date);

  const bool hasName = !child.first_name.value_or("").empty();
  const std::string name = hasName ? UserManager::DisplayName() : Terms::yourChild();
  ShowPopup({.title = Format(Terms::titleEnterDateOfBirth(), name),
             .message = Format(Terms::messageEnterDateOfBirth(), name),
             .primaryLabel = Terms::labelConfirm(),
             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
             .primaryButtonOnClick = {this, [this] { NextPressed(); }}});
  InputFieldDateUpdated();
  AnalyticsManager::LogEvent("dob_modal_open");
}

void CalibrationDateOfBirth::InputFieldDateUpdated() {
  primaryButton->SetInteractable(dateOfBirthPicker->GetSelectedDate().has_value());
}

void CalibrationDateOfBirth::NextPressed() {
  SetCalibrationDateOfBirth();
  continueCalibration.Call();
  ClosePopup(false);
  AnalyticsManager::LogEvent("sign_up_view_next_button", "sign_up_view", ViewName);
}

Task<void> CalibrationDateOfBirth::SetCalibrationDateOfBirth() {
  const std::optional<DateTime> date = dateOfBirthPicker->GetSelectedDate();
  if (!date) co_return;

  const std::string text = Culture::Invariant().FormatDate(*date, "yyyy-MM-dd");
  StoredSettings::SetText("ChildDateOfBirth", text);
  CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*date));
  UserManager::SaveStudentSoon();
  AnalyticsManager::LogEvent("date_of_birth_selected", "age", std::to_string(CurrentStateManager::GetActualAge()));

  if (!UserManager::HasAccount()) co_return;
  const int childId = UserManager::student->id;
  const auto reply = co_await NetworkManager::Instance->UpdateMySettings(childId, UserManager::student->api_token,
                                                                         {.date_of_birth = text});
  const bool isStillSignedIn = UserManager::student && UserManager::student->id == childId;
  if (!reply.error && isStillSignedIn) UserManager::student->date_of_birth = text;
}

void CalibrationDateOfBirth::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("dob_modal_close_button");
}

void CalibrationDateOfBirth::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("dob_modal_close_overlay");
}
