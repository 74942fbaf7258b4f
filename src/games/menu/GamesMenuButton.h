// The games button in the main menu's drawer. It's locked while the child should do other work first, or has earned
// more than the daily limit of stars.
#pragma once

#include <string>

#include "flow/menu/MainMenuNavigation.h"
#include "games/menu/GamesMenu.h"
#include "ui/dialogs/OkPopup.h"

class GamesMenuButton : public Component, public GamesMenuOpener {
 public:
  Ref<GamesButton> menuButton;
  Ref<SceneObject> activeBackground;
  OptionalRef<OkPopup> okPopup;  // in the main menu
  std::string message;           // why the button is locked; empty if it isn't
  std::string messageType;       // "HEALTHYUSAGE" and "AMBERZONE" can be unlocked by an adult
  bool loaded = false;

  Task<void> Refresh() override;
  void GoToGamesMenu() override;
  void MenuButtonOnClick();
  void HealthyUsageUnlocked();
  Task<void> EnableOrDisableButton();

  void Start() override { Load(); }

  FIELDS(menuButton, activeBackground, okPopup)
  ACTIONS(MenuButtonOnClick)

 private:
  struct Lock {
    std::string message = {}, type = {};
  };

  Ref<MainMenuNavigation> Navigation() const { return object->GetInParents<MainMenuNavigation>(); }
  void ExplainLock();
  Task<void> Load();
  Task<Lock> FindLockReason();
};
