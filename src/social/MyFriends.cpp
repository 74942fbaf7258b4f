#include "social/MyFriends.h"

#include <map>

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
  tabButton.onClick.Add(this, [=, this, name = tabButton.object->name] {
    if (!unlocked) return LockedCallback(name);
    callback->Invoke();
    BadgeManager::UpdateOneProgressionPerDayBadge("hawkeye");
  });
}

void MyFriends::LockedCallback(const std::string& tabName) {
  const std::map<std::string, std::string> labels = {{"NewsfeedButton", Terms::labelAchievements()},
                                                     {"LeaderboardsButton", Terms::labelLeaderboards()},
                                                     {"SecretFilesButton", Terms::labelSecretFiles()}};
  const bool isKnown = labels.contains(tabName);
  const std::string label = isKnown ? labels.at(tabName) : tabName;
  const std::string message = isKnown ? Format(Terms::messageFriendsSectionLocked(), label) : "";
  noticeModal->ShowPopup(
      {.title = Format(Terms::messageXLocked(), label), .message = message, .primaryLabel = Terms::buttonOK()});
}

void MyFriends::DestroyContents() {
  newsfeed->DestroyRows();
  secretFiles->DestroyFolders();
}
