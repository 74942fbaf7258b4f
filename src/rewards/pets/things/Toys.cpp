#include "rewards/pets/things/Toys.h"

#include "rewards/pets/room/PetScene.h"

COMPONENT(FidgetSpinner)
COMPONENT(Headphones)

void FidgetSpinner::OnPointerUp(const PointerEvent&) {
  if (petScene->interactable && inPosition) SpinFidgetSpinner();
}

Task<void> FidgetSpinner::MoveAccessoryIntoPosition() {
  numberOfSpins = 0;
  co_await PetAccessoryView::MoveAccessoryIntoPosition();
  if (inPosition) SpinFidgetSpinner();
}

void FidgetSpinner::SpinFidgetSpinner() {
  petScene->audioManager->Play("FidgetSpinnerSpin");
  SpinOrFlyOff();
}

void Headphones::OnWornChanged(bool worn) {
  if (worn) petScene->audioManager->Play("HeadphonesMusic");
  else petScene->audioManager->Stop("HeadphonesMusic");
}
