// Lets a grown-up report a fault in a lesson. The confirmation then leads on to the questions.
#pragma once

#include "concepts/ReportForm.h"

class ReportConceptModal : public ReportForm {
 public:
  using ReportForm::ShowPopup;
  void ShowPopup();

 protected:
  void ConfirmationPressed() override;
};
