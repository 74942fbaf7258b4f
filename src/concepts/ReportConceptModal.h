// A grown-up reports a fault in a lesson. Its confirmation leads on to the questions.
#pragma once

#include "engine/objects/Component.h"

class ReportConceptModal : public Component {
 public:
  void ShowPopup();
};
