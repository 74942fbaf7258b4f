#include <algorithm>
#include <cmath>

#include "core/BuildSettings.h"
#include "engine/scenes/Platform.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"
#include "network/NetworkConnections.h"
#include "network/NetworkManager.h"

COMPONENT(NetworkManager)

Ref<NetworkManager> NetworkManager::Instance;

void NetworkManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  Platform::onPauseChanged.Add(this, [this](bool) {
    if (!backlogIsStored) StoreBacklog();
  });
}

void NetworkManager::Start() { CheckAndLogConnection(); }

static void LogConnection(std::string_view line) {
  if (BuildSettings::Instance->logNetworkCalls) Log::Info("{}", line);
}

Task<void> NetworkManager::CheckAndLogConnection() {
  co_await CheckInternetConnection(false);
  LogConnection(internetIsAvailable ? "Internet Available!" : "Internet not available!");
}

std::string NetworkManager::CheckInternetConnectionType() {
  switch (Platform::GetReachability()) {
    case Platform::Reachability::None: return "None";
    case Platform::Reachability::Carrier: return "Carrier";
    case Platform::Reachability::Lan: return "LAN";
  }
  return "";
}

// Returns false if a connection test would be pointless. A test server on this machine doesn't need a network.
static bool CanTestConnection() {
  if (BuildSettings::Instance->forceOfflineWorking) return false;
  return NetworkManager::CheckInternetConnectionType() != "None" ||
         BuildSettings::Instance->internetConnectivityUrl.starts_with("http://127.0.0.1:");
}

static WebRequest Probe() {
  WebRequest probe = WebRequest::Get(BuildSettings::Instance->internetConnectivityUrl);
  probe.connectLimit = probe.stallLimit = NetworkManager::probeTimeout;
  probe.timeLimit = 2 * NetworkManager::probeTimeout;
  return probe;
}

// Returns the next interval: 5, 8, 12, 18, 27, 40 and then always 60 seconds.
static int NextConnectivityInterval(int seconds) {
  return std::clamp(int(std::nearbyint(float(seconds) * 1.5f)), 5, 60);
}

static std::string EnvironmentName() { return StoredSettings::GetText("server", "LIVE"); }

static void ShowOffline() {
  if (BuildSettings::Instance->enableAccessCodes) {
    AppHooks::SetOfflineFlagText("Offline (" + EnvironmentName() + ")");
  }
  AppHooks::ShowOfflineFlag();
}

Task<void> NetworkManager::CheckInternetConnection(bool forceCheck) {
  const int64_t now = Clock::UnixSeconds(), passed = now - lastConnectivityCheck;
  // If the clock was set back, `passed` is negative, perhaps for hours. In that case, check now.
  if (!forceCheck && passed >= 0 && passed < secondsBeforeNextConnectivityCheck) co_return;
  lastConnectivityCheck = now;
  secondsBeforeNextConnectivityCheck = NextConnectivityInterval(secondsBeforeNextConnectivityCheck);
  LogConnection("Checking internet connection");

  bool isReachable = false;
  if (CanTestConnection()) isReachable = (co_await Web::Send(Probe())).Succeeded();
  internetIsAvailable = isReachable;  // set this before showing the flag, whose colour depends on it
  if (!isReachable) co_return ShowOffline();
  HideOfflineFlag();
  ResetSecondsBeforeNextConnectivityCheck();
}

void NetworkManager::HideOfflineFlag() {
  if (!BuildSettings::Instance->enableAccessCodes) return AppHooks::HideOfflineFlag(false);
  AppHooks::ShowOfflineFlag();
  AppHooks::SetOfflineFlagText(EnvironmentName());
}
