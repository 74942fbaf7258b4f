// The form for grown-ups to report a question. Afterwards, the exercise continues with the next question.
#pragma once

#include "concepts/ReportForm.h"

class ExerciseManager;

class ReportQuestion : public ReportForm {
 public:
  Ref<ExerciseManager> exerciseManager;

  using ReportForm::ShowPopup;
  void ShowPopup();
  void OnDisable() override;  // enables typing

  FIELDS(exerciseManager)

 protected:
  void ConfirmationPressed() override;

 private:
  int questionIndex = -1;  // the question that the form was opened for
};
