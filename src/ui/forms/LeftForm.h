// Tells that whoever has filled in a form has walked away: for a minute, or for `patience` seconds, nobody has touched
// a key or the screen. The next child may have the device by now, and its first tap must not count as the last one's. A
// member of the form, asked in every frame:
//
//   if (left.IsLeft(UserManager::student && !isJoining)) SignOut();
#pragma once

#include <cstdint>

#include "core/Constants.h"
#include "engine/values/Clock.h"

class LeftForm {
 public:
  // Only the time counts in which it holds something, and waits for no answer.
  bool IsLeft(bool holdsSomething, int64_t patience = Constants::numberOfSecondsBeforeStudentIsLoggedOut);

 private:
  int64_t lastUse = Clock::UnixSeconds();  // by the time of day: the device may sleep meanwhile
};
