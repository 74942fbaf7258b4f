// A grown-up reports a fault in a lesson. Its confirmation leads on to the questions.
#pragma once

#include "concepts/ReportForm.h"

class ReportConceptModal : public ReportForm {
 public:
  using ReportForm::ShowPopup;
  void ShowPopup();

 protected:
  void ConfirmationPressed() override;
};
