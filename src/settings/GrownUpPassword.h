// The lock on a tab of the adults' pages. Passing one adult check unlocks all tabs until the pages are shown again. The
// simpler check for adding a parent only unlocks its own tab.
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
  bool allowOlderChildren = false;  // from `ageThreshold` on, children need no adult check
  int ageThreshold = 0;
  std::string areaToAccessLocalizationKey;  // the term for the tab's name, which also identifies the parent's tab
  bool grownUpAuthenticated = false;

  void OnClick();
  void SetGrownUpAuthenticated(bool authenticated);
  void ChangeLockedIconVisibility();
  bool AgeOverThreshold() const;

  FIELDS(lockedIcon, settingsNavbar, pinModalManager, callback, allowOlderChildren, ageThreshold,
         areaToAccessLocalizationKey)
  ACTIONS(OnClick)

 private:
  bool IsUnlocked() const { return grownUpAuthenticated || (allowOlderChildren && AgeOverThreshold()); }
};
