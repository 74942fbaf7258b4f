#include "ui/ColouredOverlay.h"

COMPONENT(ColouredOverlay)

Ref<ColouredOverlay> ColouredOverlay::Instance;

void ColouredOverlay::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
}
