// The two accessories that have their own classes.
#pragma once

#include "rewards/pets/things/PetAccessoryView.h"

// Spins when it's tapped while the pet holds it, and flies off if it's spun too fast.
class FidgetSpinner : public PetAccessoryView {
 public:
  void OnPointerUp(const PointerEvent& event) override;
  Task<void> MoveAccessoryIntoPosition() override;
  void SpinFidgetSpinner();
};

// Headphones play music while they're worn.
class Headphones : public PetAccessoryView {
 protected:
  void OnWornChanged(bool worn) override;
};
