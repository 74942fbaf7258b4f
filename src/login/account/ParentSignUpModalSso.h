// The buttons for signing up with an Apple or Google account. They're behind the parental gate.
#pragma once

#include <string>

#include "ui/adultcheck/ParentalGate.h"

class ParentSignUpModalSso : public Component {
 public:
  Ref<ParentalGate> parentalGate;

  void SignUpWithSsoPressed(const std::string& provider);  // "apple" or "google"

  FIELDS(parentalGate)
  ACTIONS(SignUpWithSsoPressed)
};
