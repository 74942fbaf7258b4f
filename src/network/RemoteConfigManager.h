// Values that can change without an app update. They override the defaults, and are available shortly after startup.
// Until then, callers get the value that they pass.
//
//   int count = RemoteConfigManager::GetIntValue(RemoteConfigManager::questionOnlyAssignmentQuestionCount, 10);
#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "engine/values/Json.h"

// Starts the remote services. Called when the app starts, and each time it's opened again.
namespace RemoteServicesManager {
void InitializeRemoteServices();
}

namespace RemoteConfigManager {

inline constexpr char privacyPolicyUrl[] = "privacyPolicyUrl";
inline constexpr char privacyPolicyUrlUS[] = "privacyPolicyUrlUS";
inline constexpr char termsAndConditionsUrl[] = "termsAndConditionsUrl";
inline constexpr char termsAndConditionsUrlUS[] = "termsAndConditionsUrlUS";
inline constexpr char questionOnlyAssignmentQuestionCount[] = "questionOnlyAssignmentQuestionCount";
inline constexpr char questionOnlyAssignmentStartingQuestionNumber[] = "questionOnlyAssignmentStartingQuestionNumber";

std::string GetStringValue(const std::string& key, const std::string& valueBeforeStart);
bool GetBooleanValue(const std::string& key, bool valueBeforeStart);
int GetIntValue(const std::string& key, int valueBeforeStart);

inline constexpr double initializationTimeLimit = 1.0;  // how long startup waits for the values, in seconds
inline bool isRemoteConfigInitialized = false;

void CheckDependencies();
void Initialise();
Json ConfigDefaults();
void LogMessage(const std::string& message);

}  // namespace RemoteConfigManager

// Asks the backend if an experimental feature is enabled, but only once per device and feature. If that request fails,
// the feature stays off.
namespace GrowthBookManager {
Task<bool> IsFeatureEnabled(int userId, std::string apiToken, std::string featureName);
}
