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
  co_await CheckInternetConnection(/*forceCheck=*/false);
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

// Returns false if a connection test would be pointless. Services on this machine don't need a network.
static bool CanTestConnection() {
  if (BuildSettings::Instance->forceOfflineWorking) return false;
  const bool hasNetwork = NetworkManager::CheckInternetConnectionType() != "None";
  const bool isServerOnThisMachine = BuildSettings::Instance->internetConnectivityUrl.starts_with("http://127.0.0.1:");
  return hasNetwork || isServerOnThisMachine;
}

static WebRequest Probe() {
  WebRequest probe = WebRequest::Get(BuildSettings::Instance->internetConnectivityUrl);
  probe.connectLimit = NetworkManager::probeTimeout;
  probe.stallLimit = NetworkManager::probeTimeout;
  probe.timeLimit = 2 * NetworkManager::probeTimeout;
  return probe;
}

// Returns the next interval. After 5 seconds come 8, 12, 18, 27, 40, and then always 60.
static int NextConnectivityInterval(int seconds) {
  const int longerInterval = int(std::nearbyint(float(seconds) * 1.5f));
  return std::clamp(longerInterval, 5, 60);
}

static std::string EnvironmentName() { return StoredSettings::GetText("server", "LIVE"); }

static void ShowOffline() {
  if (BuildSettings::Instance->enableAccessCodes) {
    AppHooks::SetOfflineFlagText("Offline (" + EnvironmentName() + ")");
  }
  AppHooks::ShowOfflineFlag();
}

bool NetworkManager::IsConnectionCheckDue() const {
  const int64_t timeSinceCheck = Clock::UnixSeconds() - lastConnectivityCheck;
  const bool wasClockSetBack = timeSinceCheck < 0;  // waiting could then take hours
  return wasClockSetBack || timeSinceCheck >= secondsBeforeNextConnectivityCheck;
}

Task<void> NetworkManager::CheckInternetConnection(bool forceCheck) {
  if (!forceCheck && !IsConnectionCheckDue()) co_return;
  lastConnectivityCheck = Clock::UnixSeconds();
  secondsBeforeNextConnectivityCheck = NextConnectivityInterval(secondsBeforeNextConnectivityCheck);
  LogConnection("Checking internet connection");

  bool isReachable = false;
  if (CanTestConnection()) {
    const WebReply reply = co_await Web::Send(Probe());
    isReachable = reply.Succeeded();
  }
  internetIsAvailable = isReachable;  // set this before showing the flag, whose colour depends on it
  if (!isReachable) co_return ShowOffline();
  HideOfflineFlag();
  ResetSecondsBeforeNextConnectivityCheck();
}

// Builds with access codes keep the flag, because it also shows the name of the environment.
void NetworkManager::HideOfflineFlag() {
  if (!BuildSettings::Instance->enableAccessCodes) return AppHooks::HideOfflineFlag(/*instantly=*/false);
  AppHooks::ShowOfflineFlag();
  AppHooks::SetOfflineFlagText(EnvironmentName());
}
