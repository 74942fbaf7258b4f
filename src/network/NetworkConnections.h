// Functions that the backend client needs from later layers (see src/README.md). The app sets them when it starts.
// Until then, they do nothing.
#pragma once

#include <functional>
#include <string>

#include "state/StateConnections.h"

namespace AppHooks {

// Implemented by OfflineFlag
inline std::function<void()> ShowOfflineFlag = [] {};
inline std::function<void(bool instantly)> HideOfflineFlag = [](bool) {};
inline std::function<void()> ExplainOffline = [] {};  // called after a tap on something that needs the internet
inline std::function<void(const std::string& text)> SetOfflineFlagText = [](const std::string&) {};

}  // namespace AppHooks
