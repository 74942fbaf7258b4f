// The tabs of the adults' pages. Each tab has an EventWrapper that shows its panel, and some have a lock.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "settings/child/ChildDetails.h"
#include "ui/dialogs/YesOrNoPopup.h"

class Navbar : public Component {
 public:
  std::vector<Ref<Button>> tabButtons;
  std::string activeLabelColor, inactiveLabelColor;  // "#RRGGBB", or the name of a colour
  Ref<ChildDetails> childDetails;
  Ref<YesOrNoPopup> yesOrNoPopup;
  std::vector<Ref<SceneObject>> selectors;
  std::vector<Ref<Image>> icons;
  std::vector<Ref<Text>> labels;
  OptionalRef<Button> activeTabButton;

  void UpdateAccountTabs();                                // guests have no child's or parent's tab
  void SetGrownUpAuthenticated(bool authenticated);        // unlocks or locks all tabs that have a lock
  void DisplayAlerts(Ref<SceneObject> selectedTabButton);  // opens the tab, unless the adult stays to save changes
  void ConfirmLeave(Callback<> leave);                     // asks first if the child's details have unsaved changes
  // Highlights the tab. Each tab's EventWrapper calls this.
  void ActivateTabButton(Ref<SceneObject> tabButtonToActivate);

  void Awake() override;

  FIELDS(tabButtons, activeLabelColor, inactiveLabelColor, childDetails, yesOrNoPopup)
  ACTIONS(DisplayAlerts, ActivateTabButton)
};
