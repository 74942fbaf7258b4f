// Signs a class up by the code that its teacher gives out.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class ClassCode : public Component {
 public:
  bool Initialised = false;
  void ShowAccountSelection() {}
  void ShowEnterClassCode(bool newStudent) {}
};
