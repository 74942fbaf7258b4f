#include "state/SceneParameters.h"

#include "engine/scenes/Scenes.h"

void SceneParameters::LoadScene(const std::string& sceneName, Parameters parameters) {
  if (!sceneName.empty() && sceneLoading) return;
  given = std::move(parameters);
  if (!sceneName.empty()) LoadSceneWithExistingParameters(sceneName);
}

void SceneParameters::LoadSceneWithExistingParameters(const std::string& sceneName) {
  lastScene = Scenes::Active();
  if (!loader) return;
  sceneLoading = true;
  loader(sceneName);
}
