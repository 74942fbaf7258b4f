// A friend's robot, panda or wizard as the friend has dressed it, or its passport. Each product has a layout of its
// own, which fills the fields that it needs.
#pragma once

#include "network/operations/BackendRecords.h"
#include "travels/passport/Passport.h"

class SecretFilesPetTab : public Component {
 public:
  Optional<Passport> passport;

  void ShowRobot() {}  // Not built yet
  void ShowPanda() {}
  void ShowWizard() {}
  void ShowPassport();

  FIELDS(passport)
};
