// Asks a grown-up for the child's date of birth, because the placement starts from the child's age.
#pragma once

#include "engine/widgets/TextField.h"
#include "login/parts/DateOfBirthPicker.h"
#include "ui/dialogs/ChoiceModal.h"

class CalibrationDateOfBirth : public ChoiceModal {
 public:
  Ref<DateOfBirthPicker> dateOfBirthPicker;
  Ref<TextField> inputField;  // month and year, in the child's language
  Callback<> continueCalibration;

  static constexpr char ViewName[] = "DOB Screen";

  void Show();
  void InputFieldDateUpdated();
  void NextPressed();
  // Stores the date on this device before the first co_await, so that the placement can use it straight away.
  Task<void> SetCalibrationDateOfBirth();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  FIELDS(dateOfBirthPicker, inputField)
  ACTIONS(InputFieldDateUpdated)
};
