// The form with which grown-ups report a question. Afterwards the exercise goes on to the next one.
#pragma once

#include "concepts/ReportForm.h"

class ExerciseManager;

class ReportQuestion : public ReportForm {
 public:
  Ref<ExerciseManager> exerciseManager;

  using ReportForm::ShowPopup;
  void ShowPopup();
  void OnDisable() override;  // typing goes on

  FIELDS(exerciseManager)

 protected:
  void ConfirmationPressed() override;

 private:
  int questionIndex = -1;  // that it was opened for
};
