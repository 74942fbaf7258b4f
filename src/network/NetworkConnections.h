// What the backend client and the host page's bridge ask of folders above this one. Those put their functions here when
// the app starts; until then nothing happens.
#pragma once

#include <functional>
#include <string>

#include "engine/tasks/Task.h"
#include "state/StateConnections.h"

namespace HigherServices {

// OfflineFlag
inline std::function<void()> ShowOfflineFlag = [] {};
inline std::function<void(bool instantly)> HideOfflineFlag = [](bool) {};
inline std::function<void(const std::string& text)> SetOfflineFlagText = [](const std::string&) {};

// LoadingIndicator
inline std::function<void()> ShowLoadingIndicator = [] {};
inline std::function<void()> HideLoadingIndicator = [] {};

// AppDelegate and ProcessDeepLinkManager
inline std::function<Task<void>(bool useLink)> DetermineLoginState = [](bool) { return Task<void>(); };
inline std::function<void(const std::string& link)> ProcessLink = [](const std::string&) {};
inline std::function<void(const std::string& type)> SetSsoRequestType = [](const std::string&) {};
inline std::function<Task<void>()> SaveStudent = [] { return Task<void>(); };  // on the device and the backend
inline std::function<void(bool nullParent)> NullCurrentUser = [](bool) {};

// The exercise and the paged explanation
inline std::function<void()> StopReadingAloud = [] {};

}  // namespace HigherServices
