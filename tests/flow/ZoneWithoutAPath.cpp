#include "flow/menu/MainMenuView.h"
#include "ui/adultcheck/PinModalManager.h"

// Takes from the menu what the learning zone takes, and loads nothing.
class ZoneWithoutAPath : public MainMenuView {
 public:
  Ref<PinModalManager> pinModalManager;
  Ref<ParentalGate> parentalGate;
  Optional<SceneObject> linkParentAccountModal;
  FIELDS(pinModalManager, parentalGate, linkParentAccountModal)
};
COMPONENT(ZoneWithoutAPath)
