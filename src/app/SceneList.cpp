#include "app/SceneList.h"

#include <map>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/ProductScenes.h"

// One line a scene.
static const std::map<std::string, std::string> sceneLayouts = {
    {"Splash", "app/Splash"},
    {"SceneSelector", "app/SceneSelector"},
    {"MainMenu", "app/MainMenu"},
    {"Login", "login/Login"},
    {"AccessCodeLogin", "login/AccessCodeLogin"},
    {"NetworkDiagnostics", "app/NetworkDiagnostics"},

    {"ExerciseIntro", "scheduling/ExerciseIntro"},
    {"Questions", "exercise/Questions"},
    {"Results", "exercise/Results"},
    {"ResultsBaseline", "exercise/ResultsBaseline"},
    {"ResultsSampleContent", "exercise/ResultsSampleContent"},
    {"ConceptExplanation", "concepts/paged/ConceptExplanation"},
    {"ScrollingConceptExplanation", "concepts/scrolling/ScrollingConceptExplanation"},

    {"Pet", "rewards/Pet"},
    {"Wizard", "rewards/Wizard"},
    {"Panda", "rewards/Panda"},
    {"MyTravels", "travels/MyTravels"},

    {"BakeryBlast", "games/BakeryBlast"},
    {"HungryDonkey", "games/HungryDonkey"},
    {"MathsExplosion", "games/MathsExplosion"},
    {"MonkeyMania", "games/MonkeyMania"},
    {"Crossword", "games/Crossword"},
    {"WordSearch", "games/WordSearch"},
    {"SixtySecondChallenge", "games/SixtySecondChallenge"},
    {"Muddle", "games/Muddle"},
    {"Spaceman", "games/Spaceman"},
};

static const ProductScenes::Scenes& ScenesOfProduct(int productId) {
  switch (productId) {
    case Constants::ENGLISH: return ProductScenes::englishScenes;
    case Constants::TABLES: return ProductScenes::tablesScenes;
    case Constants::SPELL: return ProductScenes::spellScenes;
    default: return ProductScenes::mathsScenes;
  }
}

// As folder and name.
static ProductScenes::Scenes SceneNamesOfThisBuild() {
  const BuildSettings& settings = *BuildSettings::Instance;
  if (settings.sampleQuestionsBuild) return ProductScenes::sampleQuestionsScenes;
  if (settings.previewExtrasBuild) return ProductScenes::previewExtrasScenes;
  ProductScenes::Scenes scenes = ProductScenes::allAppScenes;
  for (const std::string& scene : ScenesOfProduct(settings.productId)) scenes.push_back(scene);
  if (settings.enableAccessCodes || settings.isDevelopmentEnabled) scenes.push_back(ProductScenes::accessCodesScene);
  if (settings.isDevelopmentEnabled) scenes.push_back(ProductScenes::sceneSelectorScene);
  return scenes;
}

std::vector<SceneEntry> ScenesOfThisBuild() {
  std::vector<SceneEntry> entries = {{"Splash", sceneLayouts.at("Splash")}};
  for (const std::string& scene : SceneNamesOfThisBuild()) {
    std::string name = scene.substr(scene.rfind('/') + 1);
    if (name == "Wordsearch") name = "WordSearch";  // as the games menu calls it
    entries.push_back({name, sceneLayouts.at(name)});
  }
  return entries;
}
