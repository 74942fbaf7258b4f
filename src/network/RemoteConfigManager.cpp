#include "network/RemoteConfigManager.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"

// Keeps a flag set for as long as this object exists.
struct ScopedBusyFlag {
  explicit ScopedBusyFlag(bool& flag) : flag(flag) { flag = true; }
  ScopedBusyFlag(const ScopedBusyFlag&) = delete;
  ~ScopedBusyFlag() { flag = false; }
  bool& flag;
};

static bool remoteServicesInitializing = false;
static Json remoteValues = Json::Object();

// --- RemoteServicesManager

static Task<void> StartRemoteServices() {
  ScopedBusyFlag busy(remoteServicesInitializing);
  std::string country = "Unknown";
  if (NetworkManager::Instance) country = co_await NetworkManager::Instance->GetUserCountry();
  const bool isInIceland = country == "IS";
  if (isInIceland) AnalyticsService::SetAnalyticsEnabled(false);
  else RemoteConfigManager::CheckDependencies();
}

void RemoteServicesManager::InitializeRemoteServices() {
  if (!remoteServicesInitializing) StartRemoteServices();
}

// --- RemoteConfigManager

void RemoteConfigManager::LogMessage(const std::string& message) {
  if (BuildSettings::Instance->logRemoteConfig) Log::Info("{}", message);
}

Json RemoteConfigManager::ConfigDefaults() {
  return Json::Object(
      {{privacyPolicyUrl, Constants::privacyPolicyUrl()},
       {privacyPolicyUrlUS, Constants::privacyPolicyUrlUS()},
       {termsAndConditionsUrl, Constants::termsAndConditionsUrl()},
       {termsAndConditionsUrlUS, Constants::termsAndConditionsUrlUS()},
       {questionOnlyAssignmentQuestionCount, Constants::questionOnlyAssignmentQuestionCount},
       {questionOnlyAssignmentStartingQuestionNumber, Constants::questionOnlyAssignmentStartingQuestionNumber}});
}

// This build's service has no dependencies, so it can start straight away.
void RemoteConfigManager::CheckDependencies() { Initialise(); }

void RemoteConfigManager::Initialise() {
  isRemoteConfigInitialized = false;
  if (BuildSettings::Instance->isDevelopmentEnabled) LogMessage("RemoteConfig debug mode enabled!");
  Json values = ConfigDefaults();
  LogMessage("RemoteConfig configured and ready!");

  const Json& fetched = Deployment::Get().remoteConfiguration;
  for (const auto& [key, value] : fetched.Members()) values.Set(key, value);
  LogMessage(fetched.IsObject() ? "RemoteConfig fetched!" : "Fetch unsuccessful");

  const bool hasNewValues = !(values == remoteValues);
  remoteValues = values;
  LogMessage(fmt::format("RemoteConfig is active! First time activated: {}!", hasNewValues ? "True" : "False"));
  isRemoteConfigInitialized = true;
}

static void LogConfigLookup(const std::string& key, const std::string& value) {
  using namespace RemoteConfigManager;
  LogMessage(std::string("Initialised? ") + (isRemoteConfigInitialized ? "True" : "False"));
  LogMessage("Key: " + key);
  LogMessage("Value: " + value);
}

std::string RemoteConfigManager::GetStringValue(const std::string& key, const std::string& valueBeforeStart) {
  const std::string value = isRemoteConfigInitialized ? remoteValues.Get(key, "") : valueBeforeStart;
  LogConfigLookup(key, value);
  return value;
}

bool RemoteConfigManager::GetBooleanValue(const std::string& key, bool valueBeforeStart) {
  const bool value = isRemoteConfigInitialized ? remoteValues.Get(key, false) : valueBeforeStart;
  LogConfigLookup(key, value ? "True" : "False");
  return value;
}

// Of a number that is too large for an int, the low 32 bits remain.
int RemoteConfigManager::GetIntValue(const std::string& key, int valueBeforeStart) {
  const int value = isRemoteConfigInitialized ? int(remoteValues.Get<int64_t>(key, 0)) : valueBeforeStart;
  LogConfigLookup(key, std::to_string(value));
  return value;
}

// --- GrowthBookManager

Task<bool> GrowthBookManager::IsFeatureEnabled(int userId, std::string apiToken, std::string featureName) {
  if (StoredSettings::Has(featureName)) co_return StoredSettings::GetNumber(featureName) == 1;
  const auto reply = co_await NetworkManager::Instance->IsGrowthBookFeatureEnabled(userId, apiToken, featureName);
  const bool isEnabled = !reply.error && reply.data && reply.data->is_feature_enabled;
  StoredSettings::SetNumber(featureName, isEnabled);
  co_return isEnabled;
}
