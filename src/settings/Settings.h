// The grown-ups' pages: a row of tabs over one panel for each. Every visit begins with all tabs locked.
//
//   settings->startingTabOverride = settings->parentDetailsButton;   // before the view is shown
#pragma once

#include <cstdint>

#include "flow/menu/MainMenuView.h"
#include "settings/Navbar.h"

class Settings : public MainMenuView {
 public:
  Ref<SceneObject> deleteAccountContainerStudent, deleteAccountContainerParent;
  Ref<Navbar> navbar;
  Ref<Button> accessibilityButton, parentDetailsButton;
  Optional<Button> startingTabOverride;  // for one showing

  void OnShow();
  void OnHide();  // saves the child
  void NavigateToNetworkDiagnostics();
  void AskToLeave(Callback<> leave) override { navbar->AskToLeave(leave); }

  void Awake() override;

  FIELDS(deleteAccountContainerStudent, deleteAccountContainerParent, navbar, accessibilityButton, parentDetailsButton)
  ACTIONS(OnShow, OnHide, NavigateToNetworkDiagnostics)

 private:
  int64_t shownSince = 0;  // unix seconds; 0 while it is not fully shown

  void MeasureVisit(float visibility);
};
