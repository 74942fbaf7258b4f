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
  const std::vector<std::string> excluded = Constants::ExcludedAnimations();
  Tweens::StopAllBut({excluded.begin(), excluded.end()});
}

// Shows messages while content is being downloaded. If nothing has arrived for a while, says that there's no internet.
static Task<void> ShowDownloadProgress(int loadId, std::string sceneName) {
  constexpr double maxPause = 8;  // seconds
  float fraction = 0;
  double lastProgressAt = Clock::Now();
  while (loadId == newestSceneLoad && SceneParameters::sceneLoading && LoadingIndicator::Instance) {
    const float newFraction = Scenes::DownloadProgress(sceneName);
    if (newFraction != fraction) lastProgressAt = Clock::Now();
    fraction = newFraction;

    LoadingIndicator& overlay = *LoadingIndicator::Instance;
    overlay.ShowProgress(fraction);
    // Show can be called in every frame, because it does nothing while a message is running.
    const bool isStuck = Clock::Now() - lastProgressAt > maxPause;
    if (isStuck) {
      overlay.Show({}, /*isModal=*/false, {Terms::messageNotConnectedToInternet()}, {}, /*showLoadingBar=*/true);
    } else if (fraction < 1) {
      overlay.Show(sceneName, /*isModal=*/false, {}, {}, /*showLoadingBar=*/true);
    }
    co_await NextFrame();
  }
}

static Task<void> CoverAndLoadScene(std::string sceneName) {
  ++newestSceneLoad;
  const int thisLoad = newestSceneLoad;
  SceneParameters::sceneLoading = true;
  StopSceneTweens();

  const bool needsDownload = IsRemoteScene(sceneName) || Scenes::DownloadProgress(sceneName) < 1;
  if (SceneParameters::showLoadingIndicator && LoadingIndicator::Instance) {
    LoadingIndicator::Instance->Show(sceneName, /*isModal=*/false, {}, {}, /*showLoadingBar=*/needsDownload);
    overlayIsOurs = true;
    // Wait for the overlay. Otherwise, the new scene would be visible before it's covered.
    co_await LoadingIndicator::Instance->WaitUntilScreenCovered();
    if (thisLoad != newestSceneLoad) co_return;
  }
  if (needsDownload && SceneParameters::showLoadingIndicator) ShowDownloadProgress(thisLoad, sceneName);

  co_await Scenes::Load(sceneName);            // logs the reason if it fails
  if (thisLoad != newestSceneLoad) co_return;  // another scene has been requested since

  const bool mustHideOverlay = std::exchange(overlayIsOurs, false);
  if (mustHideOverlay && LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  SceneParameters::sceneLoading = false;
}

void LoadSceneWithOverlay(const std::string& sceneName) { CoverAndLoadScene(sceneName); }

void LoadLoginScene(SceneParameters::Parameters parameters) {
  const std::string sceneName = BuildSettings::Instance->enableAccessCodes ? "AccessCodeLogin" : "Login";
  SceneParameters::LoadScene(sceneName, std::move(parameters));
}
