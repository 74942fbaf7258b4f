// Measures how long every scene takes when it's opened for the first time, and whether it draws while at rest.
#include <map>
#include <set>

#include "Measure.h"
#include "core/ProductScenes.h"

namespace {

void OpenScene(benchmark::State& state, const std::string& product, const std::string& scene) {
  BenchedApp app(product);
  app.Open(scene == "MainMenu" ? "Login" : "MainMenu");
  MeasureLongest(state, [&] { app.Load(scene); });
}

void SceneAtRest(benchmark::State& state, const std::string& product, const std::string& scene) {
  BenchedApp app(product);
  app.Open(scene);
  for (auto _ : state) state.counters["pictures"] = app.PicturesAtRest();
}

}  // namespace

void RegisterSceneBenchmarks() {
  const std::pair<std::string, ProductScenes::Scenes> products[] = {{"maths", ProductScenes::allAppScenes},
                                                                    {"maths", ProductScenes::mathsScenes},
                                                                    {"english", ProductScenes::englishScenes},
                                                                    {"tables", ProductScenes::tablesScenes},
                                                                    {"spell", ProductScenes::spellScenes}};
  std::map<std::string, std::string> productOfScene;
  for (const auto& [product, scenes] : products) {
    for (const std::string& path : scenes) productOfScene.emplace(path.substr(path.rfind('/') + 1), product);
  }
  for (const auto& [scene, product] : productOfScene)
    benchmark::RegisterBenchmark(("OpenScene/" + scene).c_str(), OpenScene, product, scene)->Iterations(1);

  // In these scenes, something is meant to move, if only a character.
  const std::set<std::string> lively = {"AccessCodeLogin", "ExerciseIntro", "Login",   "MainMenu",        "MyTravels",
                                        "Panda",           "Pet",           "Results", "ResultsBaseline", "Wizard"};
  for (const auto& [scene, product] : productOfScene) {
    if (lively.contains(scene)) continue;
    benchmark::RegisterBenchmark(("PicturesAtRest/" + scene).c_str(), SceneAtRest, product, scene)->Iterations(1);
  }
}
