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
  const std::string stored =
      child.date_of_birth.empty() ? StoredSettings::GetText("ChildDateOfBirth") : child.date_of_birth;
  // If no date is stored, keep the one that was picked here before.
  const std::optional<DateTime> date = ParseDateTimeExact(stored, "yyyy-MM-dd");
  if (date && dateOfBirthPicker->IsSelectable(*date)) dateOfBirthPicker->Initialise(date);

  const std::string name = child.first_name.value_or("").empty() ? Terms::yourChild() : UserManager::DisplayName();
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
  const int child = UserManager::student->id;
  auto reply = co_await NetworkManager::Instance->UpdateMySettings(child, UserManager::student->api_token,
                                                                   {.date_of_birth = text});
  const bool isStillThere = UserManager::student && UserManager::student->id == child;
  if (!reply.error && isStillThere) UserManager::student->date_of_birth = text;
}

void CalibrationDateOfBirth::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("dob_modal_close_button");
}

void CalibrationDateOfBirth::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("dob_modal_close_overlay");
}
