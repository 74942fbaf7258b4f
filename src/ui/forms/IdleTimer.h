// Detects that somebody has filled in a form and walked away: nobody has typed anything or touched the screen for a
// minute, or for `timeoutSeconds` seconds. The next child may have the device by now, and their first tap mustn't send
// the last child's form. Make this a member of the form, and call it in every frame:
//
//   if (idleTimer.HasExpired(UserManager::student && !isJoining)) SignOut();
#pragma once

#include <cstdint>

#include "core/Constants.h"
#include "engine/values/Clock.h"

class IdleTimer {
 public:
  // Only counts the time while `shouldCount` is true. Pass false while the form is empty or waiting for a reply.
  bool HasExpired(bool shouldCount, int64_t timeoutSeconds = Constants::numberOfSecondsBeforeStudentIsLoggedOut);

 private:
  int64_t lastActivity = Clock::UnixSeconds();  // by the system clock, because the device may sleep in between
};
