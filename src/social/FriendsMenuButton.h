// The menu button for the friends' pages. They're unlocked if the child has worked today, has done the placement and
// meets their target. If only the target is missing, an adult can unlock them.
#pragma once

#include <string>

#include "flow/menu/MainMenuNavigation.h"
#include "flow/session/InitialData.h"
#include "ui/dialogs/OkPopup.h"

class MyFriends;
class MyFriendsInitialData;

class FriendsMenuButton : public Component, public LockableMenuButton {
 public:
  Ref<SceneObject> activeBackground, padlock;
  OptionalRef<OkPopup> okPopup;  // in the main menu
  // `Awake` finds these in the main menu.
  Ref<MainMenuNavigation> mainMenuNavigation;
  Ref<InitialData> initialData;
  Ref<MyFriends> myFriends;
  Ref<MyFriendsInitialData> myFriendsInitialData;

  bool leaderboardsUnlocked = false, newsfeedUnlocked = false, secretFilesUnlocked = false;
  bool locked = false, unlockable = false;
  std::string message;  // why it is locked, unless an adult can unlock it
  bool loadingMyFriends = false;

  Task<void> Refresh() override;
  Task<void> EnableOrDisableButton();  // decides whether the page is locked, and why
  Task<void> MenuButtonOnClick();
  Task<void> GoToMyFriends();

  void Awake() override;
  void Start() override { Refresh(); }

  FIELDS(activeBackground, padlock, okPopup)

 private:
  bool isLockStateKnown = false;

  void SetLock(bool isLocked, bool adultCanOpen);
  void ExplainLock();
};
