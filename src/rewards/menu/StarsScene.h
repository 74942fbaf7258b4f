// The stars page of the main menu: the balance, and the entrance to the child's reward world.
#pragma once

#include <optional>
#include <string>

#include "engine/drawing/graphics/Image.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/menu/MainMenuView.h"
#include "ui/dialogs/OkPopup.h"

// The button in the menu.
class StarsMenuButton : public Component, public LockableMenuButton {
 public:
  Ref<SceneObject> activeBackground, padlock;

  Task<void> Refresh() override;  // never locked
  void MenuButtonOnClick();
  void GoToStarsScene();

  void Awake() override;

  FIELDS(activeBackground, padlock)
};

// The card that opens the reward world. It's locked until the child has worked today. Below the weekly target, an adult
// has to unlock it.
class PetStarsButton : public Component {
 public:
  Ref<SceneObject> padlock;
  Ref<Image> icon;
  Ref<Text> buttonText, messageText;
  std::string coachIcon, pandaIcon, petIcon, robotIcon, travelsIcon, wizardIcon;  // pictures; only one is loaded
  Ref<OkPopup> okPopup;
  bool locked = false;
  bool unlockable = false;  // an adult can open it with their PIN
  std::string message;      // why it is locked

  Task<void> Refresh();
  void MenuButtonOnClick();
  void LoadDestination();

  FIELDS(padlock, icon, buttonText, messageText, coachIcon, pandaIcon, petIcon, robotIcon, travelsIcon, wizardIcon,
         okPopup)
  ACTIONS(MenuButtonOnClick)

 private:
  struct World {
    std::string icon, label, scene;
  };
  struct Lock {
    std::string message;
    bool unlockable = false;
  };
  bool refreshing = false;

  World Destination() const;
  Task<std::optional<Lock>> FindLock(std::string worldLabel);  // returns nothing if the world is open
};

class StarsScene : public MainMenuView {
 public:
  Ref<PetStarsButton> petButton;
  Ref<Text> starsValue;

  void OnEnable() override;

  FIELDS(petButton, starsValue)
};
