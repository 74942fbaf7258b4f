// The form with which grown-ups report a question.
// Not built yet: it never opens.
#pragma once

#include "engine/objects/Component.h"

class ReportQuestion : public Component {
 public:
  void ShowPopup() {}
};
