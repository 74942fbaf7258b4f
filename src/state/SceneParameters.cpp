#include "state/SceneParameters.h"

#include "engine/scenes/Scenes.h"

void SceneParameters::LoadScene(const std::string& sceneName, Parameters parameters) {
  // Without a scene name, only stores the parameters, for a scene that is opened in another way.
  const bool opensScene = !sceneName.empty();
  if (opensScene && sceneLoading) return;
  given = std::move(parameters);
  if (opensScene) LoadSceneWithExistingParameters(sceneName);
}

void SceneParameters::LoadSceneWithExistingParameters(const std::string& sceneName) {
  lastScene = Scenes::Active();
  if (!loader) return;
  sceneLoading = true;
  loader(sceneName);
}
