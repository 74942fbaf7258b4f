// How long until the travels stand, and what a picture costs while the map zooms.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/App.h"
#include "core/Deployment.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "travels/MyTravelsScene.h"

namespace {

struct TravelsOnScreen {
  std::string folder = "build/bench-travels";
  std::unique_ptr<Application> app;

  TravelsOnScreen() {
    Deployment::Get() = {};
    Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
    Deployment::Get().encryptionIV = "fedcba9876543210";
    app = StartApp(
        {.product = "english", .dataFolder = folder, .firstScene = "MyTravels", .window = Window::Kind::Offscreen});
    for (int i = 0; i < 240; i++) app->RunFrame(1 / 60.0);
    Scene()->okPopup->ClosePopup();
  }
  ~TravelsOnScreen() {
    app.reset();
    std::filesystem::remove_all(folder);
  }
  static Ref<MyTravelsScene> Scene() { return Stage::Scene().GetBelow<MyTravelsScene>(); }
};

void OpenTravels(benchmark::State& state) {
  TravelsOnScreen screen;
  for (auto _ : state) {
    Ref<MyTravelsScene> before = screen.Scene();
    Scenes::Load("MyTravels");
    while (before) screen.app->RunFrame(1 / 60.0);
  }
}

void ZoomMap(benchmark::State& state) {
  TravelsOnScreen screen;
  int frame = 0;
  for (auto _ : state) {
    if (frame % 15 == 0) screen.Scene()->map->Zoom(frame % 120 < 60 ? 1.5f : 0.667f);
    ++frame;
    screen.app->RunFrame(1 / 60.0);
  }
}

}  // namespace

BENCHMARK(OpenTravels)->Unit(benchmark::kMillisecond);
BENCHMARK(ZoomMap)->Unit(benchmark::kMillisecond);
