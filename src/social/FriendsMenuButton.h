// The drawer's button for the friends' pages. They open to a child who has worked today, has been placed and meets its
// target; when only the target is missing, an adult can open them.
#pragma once

#include <string>

#include "flow/menu/MainMenuNavigation.h"
#include "flow/session/InitialData.h"
#include "ui/dialogs/OkPopup.h"

class MyFriends;
class MyFriendsInitialData;

class FriendsMenuButton : public Component, public LockedMenuButton {
 public:
  Ref<SceneObject> activeBackground, padlock;
  // Of the main menu around it.
  Ref<MainMenuNavigation> mainMenuNavigation;
  Ref<InitialData> initialData;
  Ref<MyFriends> myFriends;
  Ref<MyFriendsInitialData> myFriendsInitialData;
  Ref<OkPopup> okPopup;

  bool leaderboardsUnlocked = false, newsfeedUnlocked = false, secretFilesUnlocked = false;
  bool locked = false, unlockable = false;
  std::string message;  // why it is locked
  bool loadingMyFriends = false;

  Task<void> Refresh() override;
  Task<void> EnableOrDisableButton();
  Task<void> MenuButtonOnClick();
  Task<void> GoToMyFriends();

  void Awake() override;
  void Start() override { Refresh(); }

  FIELDS(activeBackground, padlock)

 private:
  bool isDecided = false;

  void SetLock(bool isLocked, bool adultCanOpen);
  void ExplainLock();
};
