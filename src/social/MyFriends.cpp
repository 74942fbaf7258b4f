#include "social/MyFriends.h"

#include "badges/BadgeManager.h"
#include "localisation/Terms.h"
#include "social/FriendsMenuButton.h"
#include "social/files/SecretFiles.h"
#include "social/lists/Newsfeed.h"

COMPONENT(MyFriends)

void MyFriends::InitialiseView() {
  SetTabButtonLockState(*leaderboardsTabButton, *leaderboardsPadlock, leaderboardsCallback,
                        menuButton->leaderboardsUnlocked);
  SetTabButtonLockState(*newsfeedTabButton, *newsfeedPadlock, newsfeedCallback, menuButton->newsfeedUnlocked);
  SetTabButtonLockState(*secretFilesTabButton, *secretFilesPadlock, secretFilesCallback,
                        menuButton->secretFilesUnlocked);
}

void MyFriends::SetTabButtonLockState(Button& tabButton, SceneObject& padlock, Ref<EventWrapper> callback,
                                      bool unlocked) {
  padlock.SetActive(!unlocked);
  tabButton.onClick.RemoveAllListeners();
  tabButton.onClick.Add(this, [=, this, tab = Ref<Button>(&tabButton)] {
    if (!unlocked) return LockedCallback(tab);
    callback->Invoke();
    BadgeManager::UpdateOneProgressionPerDayBadge("hawkeye");
  });
}

std::string MyFriends::LabelOf(const Ref<Button>& tabButton) const {
  if (tabButton == newsfeedTabButton) return Terms::labelAchievements();
  if (tabButton == leaderboardsTabButton) return Terms::labelLeaderboards();
  return Terms::labelSecretFiles();
}

void MyFriends::LockedCallback(const Ref<Button>& tabButton) {
  const std::string label = LabelOf(tabButton);
  noticeModal->ShowPopup({.title = Format(Terms::messageXLocked(), label),
                          .message = Format(Terms::messageFriendsSectionLocked(), label),
                          .primaryLabel = Terms::buttonOK()});
}

void MyFriends::DestroyContents() {
  newsfeed->DestroyRows();
  secretFiles->DestroyFolders();
}
