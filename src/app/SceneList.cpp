#include "app/SceneList.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/ProductScenes.h"

static const ProductScenes::Scenes& ScenesOfProduct(int productId) {
  switch (productId) {
    case Constants::ENGLISH: return ProductScenes::englishScenes;
    case Constants::TABLES: return ProductScenes::tablesScenes;
    case Constants::SPELL: return ProductScenes::spellScenes;
    default: return ProductScenes::mathsScenes;
  }
}

// Returns the scenes' names including their folders.
static ProductScenes::Scenes ScenePathsOfThisBuild() {
  const BuildSettings& settings = *BuildSettings::Instance;
  if (settings.sampleQuestionsBuild) return ProductScenes::sampleQuestionsScenes;
  if (settings.previewExtrasBuild) return ProductScenes::previewExtrasScenes;

  ProductScenes::Scenes scenes = ProductScenes::allAppScenes;
  for (const std::string& scene : ScenesOfProduct(settings.productId)) scenes.push_back(scene);
  if (settings.enableAccessCodes || settings.isDevelopmentEnabled) scenes.push_back(ProductScenes::accessCodesScene);
  if (settings.isDevelopmentEnabled) {
    scenes.push_back(ProductScenes::baselineSimulatorScene);
    scenes.push_back(ProductScenes::sceneSelectorScene);
  }
  return scenes;
}

std::vector<SceneEntry> ScenesOfThisBuild() {
  std::vector<SceneEntry> entries = {{"Splash", "Splash"}};
  for (const std::string& scene : ScenePathsOfThisBuild()) {
    const std::string name = scene.substr(scene.rfind('/') + 1);  // "Login/AccessCodeLogin" → "AccessCodeLogin"
    entries.push_back({name, name});
  }
  return entries;
}
