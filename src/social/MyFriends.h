// The friends' view, with a tab for each of its three areas.
#pragma once

#include <string>

#include "flow/menu/MainMenuView.h"
#include "ui/buttons/Toggler.h"
#include "ui/dialogs/ChoiceModal.h"

class FriendsMenuButton;
class Newsfeed;
class SecretFiles;

class MyFriends : public MainMenuView {
 public:
  Ref<EventWrapper> leaderboardsCallback, newsfeedCallback, secretFilesCallback;  // each shows and fills its area
  Ref<ChoiceModal> noticeModal, partyPopup;
  Ref<FriendsMenuButton> menuButton;
  Ref<Button> leaderboardsTabButton, newsfeedTabButton, secretFilesTabButton;
  Ref<SceneObject> leaderboardsPadlock, newsfeedPadlock, secretFilesPadlock;
  Ref<Newsfeed> newsfeed;
  Ref<SecretFiles> secretFiles;

  void InitialiseView();
  void SetTabButtonLockState(Button& tabButton, SceneObject& padlock, Ref<EventWrapper> callback, bool unlocked);
  void LockedCallback(const std::string& tabName);  // says that this tab is still locked
  void DestroyContents();                           // otherwise, the feed and the folders would keep their old contents

  FIELDS(leaderboardsCallback, newsfeedCallback, secretFilesCallback, noticeModal, partyPopup, leaderboardsTabButton,
         newsfeedTabButton, secretFilesTabButton, leaderboardsPadlock, newsfeedPadlock, secretFilesPadlock, newsfeed,
         secretFiles)
  ACTIONS(DestroyContents)
};
