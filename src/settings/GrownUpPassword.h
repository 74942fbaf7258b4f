// The lock on a tab of the grown-ups' pages. One passed adult check opens all tabs, until the pages are shown again.
#pragma once

#include <string>

#include "settings/Navbar.h"
#include "ui/adultcheck/PinModalManager.h"

class GrownUpPassword : public Component {
 public:
  Ref<SceneObject> lockedIcon;
  Ref<Navbar> settingsNavbar;
  Ref<PinModalManager> pinModalManager;
  Event<> callback;                 // opens the tab
  bool allowOlderChildren = false;  // from `ageThreshold` years on, without a check
  int ageThreshold = 0;
  std::string areaToAccessLocalizationKey;  // the term that names the tab
  bool grownUpAuthenticated = false;

  void OnClick();
  void SetGrownUpAuthenticated(bool authenticated);
  void ChangeLockedIconVisibility();
  bool AgeOverThreshold() const;

  FIELDS(lockedIcon, settingsNavbar, pinModalManager, callback, allowOlderChildren, ageThreshold,
         areaToAccessLocalizationKey)
  ACTIONS(OnClick)

 private:
  bool IsOpen() const { return grownUpAuthenticated || (allowOlderChildren && AgeOverThreshold()); }
};
