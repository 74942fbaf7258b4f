// The drawer's way to the games. It is locked while the child should do other work first, or has done too much.
#pragma once

#include <string>

#include "flow/menu/MainMenuNavigation.h"
#include "games/menu/GamesMenu.h"
#include "ui/dialogs/OkPopup.h"

class GamesMenuButton : public Component, public GamesMenuOpener {
 public:
  Ref<GamesButton> menuButton;
  Ref<SceneObject> activeBackground;
  Optional<OkPopup> okPopup;  // the main menu's
  std::string message;        // why it is locked; empty: it is open
  std::string messageType;    // "HEALTHYUSAGE" and "AMBERZONE" can be lifted by an adult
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

  Ref<MainMenuNavigation> Navigation() const { return object->GetAbove<MainMenuNavigation>(); }
  Task<void> Load();
  Task<Lock> FindLock();
};
