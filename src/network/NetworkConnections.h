// What the backend client asks of folders above this one. The app puts their functions here when it starts; until then
// nothing happens.
#pragma once

#include <functional>
#include <string>

#include "state/StateConnections.h"

namespace HigherServices {

// OfflineFlag
inline std::function<void()> ShowOfflineFlag = [] {};
inline std::function<void(bool instantly)> HideOfflineFlag = [](bool) {};
inline std::function<void()> ExplainOffline = [] {};  // after a tap on what needs the internet
inline std::function<void(const std::string& text)> SetOfflineFlagText = [](const std::string&) {};

}  // namespace HigherServices
