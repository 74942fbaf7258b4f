// The games with numbers: how long until a scene stands, and what a picture costs while all bombs go off.
#include <benchmark/benchmark.h>

#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "games/explosion/ExplosionGame.h"
#include "localisation/ILocalizationManager.h"

namespace {

struct NumberGameOnScreen {
  std::unique_ptr<Application> app;

  explicit NumberGameOnScreen(const std::string& scene) {
    Assets::Open("build/content");
    Layouts::SetFolder("src");
    ILocalizationManager::InitializeAsync();
    app = std::make_unique<Application>(Application::Options{"bench", 1280, 727, Window::Kind::Offscreen});
    Scenes::SetList({{"Game", "games/" + scene}});
    Open();
  }
  void Open() {
    Scenes::Load("Game");
    for (int i = 0; i < 3; i++) app->RunFrame(1 / 60.0);
  }
};

void OpenNumberGame(benchmark::State& state, const char* scene) {
  NumberGameOnScreen screen(scene);
  for (auto _ : state) screen.Open();
}

void AllBombsGoOff(benchmark::State& state) {
  NumberGameOnScreen screen("MathsExplosion");
  Ref<ExplosionGame> game = Stage::Scene().GetBelow<ExplosionGame>(true);
  int frame = 0;
  for (auto _ : state) {
    if (frame++ % 125 == 0) {
      game->StartGame();
      game->TimeOutAnswer();
    }
    screen.app->RunFrame(1 / 60.0);
  }
}

BENCHMARK_CAPTURE(OpenNumberGame, cakes, "BakeryBlast")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenNumberGame, monkey, "MonkeyMania")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenNumberGame, donkey, "HungryDonkey")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenNumberGame, challenge, "SixtySecondChallenge")->Unit(benchmark::kMillisecond);
BENCHMARK(AllBombsGoOff)->Unit(benchmark::kMillisecond);

}  // namespace
