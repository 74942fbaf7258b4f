// Reminds users who can't log in with a password that they used a third-party account last time.
#pragma once

#include <string>

#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"

// Returns true if the last user was a "parent" or "student", as given, and signed in with a third-party account.
inline bool UsedSignOnLastTime(const std::string& userType) {
  const bool usedSignOn = !Chars::IsBlank(StoredSettings::GetText("lastSSOProvider"));
  return usedSignOn && StoredSettings::GetText("lastLoginType") == userType;
}
