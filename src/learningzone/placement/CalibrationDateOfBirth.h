// Asks a grown-up when the child was born: the placement begins at its age.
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
  // What is stored is stored before the first wait.
  Task<void> SetCalibrationDateOfBirth();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  FIELDS(dateOfBirthPicker, inputField)
  ACTIONS(InputFieldDateUpdated)
};
