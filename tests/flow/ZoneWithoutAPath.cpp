#include "flow/menu/MainMenuView.h"
#include "ui/adultcheck/PinModalManager.h"

// Stands in for the learning zone. It has the same fields for the menu to fill, but doesn't load anything.
class ZoneWithoutAPath : public MainMenuView {
 public:
  Ref<PinModalManager> pinModalManager;
  Ref<ParentalGate> parentalGate;
  OptionalRef<SceneObject> linkParentAccountModal;
  FIELDS(pinModalManager, parentalGate, linkParentAccountModal)
};
COMPONENT(ZoneWithoutAPath)
