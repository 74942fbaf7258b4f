// The two accessories with a life of their own.
#pragma once

#include "rewards/pets/things/PetAccessoryView.h"

// Spins at a tap while the pet holds it, and flies off when it is spun too fast.
class FidgetSpinner : public PetAccessoryView {
 public:
  void OnPointerUp(const PointerEvent& event) override;
  Task<void> MoveAccessoryIntoPosition() override;
  void SpinFidgetSpinner();
};

// Play music while they are worn.
class Headphones : public PetAccessoryView {
 protected:
  void OnWorn(bool worn) override;
};
