#include "flow/SceneLoading.h"

#include <algorithm>
#include <utility>

#include "core/BuildSettings.h"
#include "core/ProductScenes.h"
#include "engine/scenes/Scenes.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Clock.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"

static int newestSceneLoad = 0;
static bool overlayIsOurs = false;  // a scene load has shown the overlay and will hide it

static bool IsRemoteScene(const std::string& name) {
  return std::ranges::any_of(ProductScenes::RemoteScenes(),
                             [&](const std::string& scene) { return scene.ends_with("/" + name); });
}

static void StopSceneTweens() {
  const std::vector<std::string> goingOn = Constants::ExcludedAnimations();
  Tweens::StopAllBut({goingOn.begin(), goingOn.end()});
}

// Shows messages while content is being downloaded. If nothing has arrived for a while, says that there's no internet.
static Task<void> ShowDownloadProgress(int loadId, std::string sceneName) {
  constexpr double patience = 8;
  float arrived = 0;
  double lastMoved = Clock::Now();
  while (loadId == newestSceneLoad && SceneParameters::sceneLoading && LoadingIndicator::Instance) {
    const float before = std::exchange(arrived, Scenes::Arrived(sceneName));
    if (arrived != before) lastMoved = Clock::Now();
    LoadingIndicator::Instance->ShowProgress(arrived);
    const bool isStuck = Clock::Now() - lastMoved > patience;
    if (isStuck) LoadingIndicator::Instance->Show({}, false, {Terms::messageNotConnectedToInternet()}, {}, true);
    else if (arrived < 1) LoadingIndicator::Instance->Show(sceneName, false, {}, {}, true);
    co_await NextFrame();
  }
}

static Task<void> CoverAndLoadScene(std::string sceneName) {
  const int load = ++newestSceneLoad;
  SceneParameters::sceneLoading = true;
  StopSceneTweens();
  const bool stillArrives = IsRemoteScene(sceneName) || Scenes::Arrived(sceneName) < 1;
  if (SceneParameters::showLoadingIndicator && LoadingIndicator::Instance) {
    LoadingIndicator::Instance->Show(sceneName, false, {}, {}, stillArrives);
    overlayIsOurs = true;
    // Wait for the overlay. Otherwise, the new scene would be visible before it's covered.
    co_await LoadingIndicator::Instance->WaitUntilScreenCovered();
    if (load != newestSceneLoad) co_return;
  }
  if (stillArrives && SceneParameters::showLoadingIndicator) ShowDownloadProgress(load, sceneName);

  co_await Scenes::Load(sceneName);        // logs the reason if it fails
  if (load != newestSceneLoad) co_return;  // another scene has been requested since
  if (std::exchange(overlayIsOurs, false) && LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  SceneParameters::sceneLoading = false;
}

void LoadSceneWithOverlay(const std::string& sceneName) { CoverAndLoadScene(sceneName); }

void LoadLoginScene(SceneParameters::Parameters parameters) {
  SceneParameters::LoadScene(BuildSettings::Instance->enableAccessCodes ? "AccessCodeLogin" : "Login",
                             std::move(parameters));
}
