// The adults' pages: a row of tabs, with one panel for each. Tabs with a lock are locked again at every visit.
//
//   settings->startingTabOverride = settings->parentDetailsButton;   // before the view is shown
#pragma once

#include "flow/menu/MainMenuView.h"
#include "settings/Navbar.h"

class Settings : public MainMenuView {
 public:
  Ref<SceneObject> deleteAccountContainerStudent, deleteAccountContainerParent;  // the links, always shown
  Ref<Navbar> navbar;
  Ref<Button> accessibilityButton, parentDetailsButton;
  OptionalRef<Button> startingTabOverride;  // only used the next time the view is shown

  void OnShow();
  void OnHide();  // saves the child's data
  void NavigateToNetworkDiagnostics();
  void ConfirmLeave(Callback<> leave) override { navbar->ConfirmLeave(leave); }

  FIELDS(deleteAccountContainerStudent, deleteAccountContainerParent, navbar, accessibilityButton, parentDetailsButton)
  ACTIONS(OnShow, OnHide, NavigateToNetworkDiagnostics)
};
