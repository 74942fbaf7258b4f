// The drawer's button for the friends' pages.
// Not built yet
#pragma once

#include "engine/objects/Component.h"

class FriendsMenuButton : public Component {
 public:
  bool leaderboardsUnlocked = false, newsfeedUnlocked = false, secretFilesUnlocked = false;
};
