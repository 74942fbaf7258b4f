#include "flow/SceneLoading.h"

#include <algorithm>
#include <utility>

#include "core/BuildSettings.h"
#include "core/ProductScenes.h"
#include "engine/scenes/Scenes.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/overlays/OfflineFlag.h"
#include "localisation/ILocalizationManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/ColouredOverlay.h"

static int newestSceneLoad = 0;
static bool overlayIsOurs = false;  // shown by a load, and not yet hidden

static bool IsRemoteScene(const std::string& name) {
  return std::ranges::any_of(ProductScenes::RemoteScenes(),
                             [&](const std::string& scene) { return scene.ends_with("/" + name); });
}

static void StopSceneTweens() {
  const std::vector<std::string> goingOn = Constants::ExcludedAnimations();
  Tweens::StopAllBut({goingOn.begin(), goingOn.end()});
}

static Task<void> ShowSceneProgress(int load) {
  while (load == newestSceneLoad && SceneParameters::sceneLoading && LoadingIndicator::Instance) {
    LoadingIndicator::Instance->ShowProgress(Scenes::Progress());
    co_await NextFrame();
  }
}

static Task<void> LoadAndUncover(std::string sceneName) {
  const int load = ++newestSceneLoad;
  SceneParameters::sceneLoading = true;
  StopSceneTweens();
  const bool isRemote = IsRemoteScene(sceneName);
  if (SceneParameters::showLoadingIndicator && LoadingIndicator::Instance) {
    LoadingIndicator::Instance->Show(sceneName, false, {}, {}, isRemote);
    overlayIsOurs = true;
  }
  if (isRemote) ShowSceneProgress(load);

  co_await Scenes::Load(sceneName);        // says in the log why it failed
  if (load != newestSceneLoad) co_return;  // another scene was asked for meanwhile
  if (std::exchange(overlayIsOurs, false) && LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  SceneParameters::sceneLoading = false;
}

void LoadSceneCovered(const std::string& sceneName) { LoadAndUncover(sceneName); }

void LoadLoginScene(SceneParameters::Parameters parameters) {
  SceneParameters::LoadScene(BuildSettings::Instance->enableAccessCodes ? "AccessCodeLogin" : "Login",
                             std::move(parameters));
}

// --- Connections to the folders below

template <class Manager, class Use>
static void WithManager(Use use) {
  if (Manager::Instance) use(*Manager::Instance);
}

static void ConnectOverlayAndFlag() {
  using namespace HigherServices;
  ShowLoadingIndicator = [] { WithManager<LoadingIndicator>([](auto& overlay) { overlay.Show(); }); };
  HideLoadingIndicator = [] { WithManager<LoadingIndicator>([](auto& overlay) { overlay.Hide(); }); };
  ShowOfflineFlag = [] { WithManager<OfflineFlag>([](auto& flag) { flag.Show(); }); };
  HideOfflineFlag = [](bool atOnce) { WithManager<OfflineFlag>([=](auto& flag) { flag.Hide(atOnce); }); };
  SetOfflineFlagText = [](const std::string& text) {
    WithManager<OfflineFlag>([&](auto& flag) { flag.SetFlagText(text); });
  };
}

static void ConnectAppDelegate() {
  using namespace HigherServices;
  ProcessLink = ProcessDeepLinkManager::ProcessLink;
  DetermineLoginState = [](bool useLink) {
    return AppDelegate::Instance ? AppDelegate::Instance->DetermineLoginStateAsync(useLink) : Task<void>();
  };
  SetSsoRequestType = [](const std::string& type) {
    WithManager<AppDelegate>([&](auto& app) { app.ssoRequestType = type; });
  };
  SaveStudent = [] {
    return AppDelegate::Instance ? AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync() : Task<void>();
  };
  ShowColouredOverlay = [] { WithManager<ColouredOverlay>([](auto& overlay) { overlay.UpdateColor(); }); };
  NullCurrentUser = [](bool parentToo) {
    WithManager<AppDelegate>([=](auto& app) { app.NullCurrentUser(parentToo); });
  };
}

static std::optional<std::string> CountryCodeOfUser() {
  return CurrentStateManager::GetJsonProperty<std::optional<std::string>>("countryCode", "universal");
}

void ConnectFlow() {
  SceneParameters::loader = LoadSceneCovered;
  ILocalizationManager::countryCodeOfUser = CountryCodeOfUser;
  ConnectOverlayAndFlag();
  ConnectAppDelegate();
}
