// How long until the pet's room stands with everything owned, and what a picture costs while 30 things fall.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/App.h"
#include "core/Deployment.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"

namespace {

struct PetOnScreen {
  std::string folder = "build/bench-pet";
  std::unique_ptr<Application> app;

  static void OwnEverything() {
    const PetCatalogue all = PetCatalogue::Load();
    Json owned = Json::Object();
    for (const auto& things : {all.accessories, all.robotParts})
      for (const PetAccessory& thing : things) owned.Set(thing.jsonPropertyName, true);
    CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased.In("maths"), owned);
    CurrentStateManager::SetJsonProperty(StateKeys::pet, std::string("RobotHeadOne"));
  }

  PetOnScreen() {
    Deployment::Get() = {};
    Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
    Deployment::Get().encryptionIV = "fedcba9876543210";
    app = StartApp({.product = "maths",
                    .dataFolder = folder,
                    .firstScene = "Pet",
                    .window = Window::Kind::Offscreen,
                    .whenSignedIn = OwnEverything});
    for (int i = 0; i < 240; i++) app->RunFrame(1 / 60.0);
  }
  ~PetOnScreen() {
    app.reset();
    std::filesystem::remove_all(folder);
  }
  static Ref<PetScene> Room() { return Stage::Scene().GetBelow<PetScene>(); }
};

void OpenPetRoom(benchmark::State& state) {
  PetOnScreen screen;
  for (auto _ : state) {
    Ref<PetScene> before = screen.Room();
    Scenes::Load("Pet");
    while (before) screen.app->RunFrame(1 / 60.0);
  }
}

void DropThirtyThings(benchmark::State& state) {
  PetOnScreen screen;
  screen.Room()->Animation("SoapBubbles")->object->SetActive(true);
  int frame = 0;
  for (auto _ : state) {
    for (int i = 0; i < 30 && frame % 120 == 0; ++i) {
      const Ref<PetAccessoryView> view = screen.Room()->accessoryViews.at(size_t(i));
      view->DropAccessory(false);
      view->object->SetLocalPosition({-810 + 180 * float(i % 10), -100 + 230 * float(i / 10)});
    }
    ++frame;
    screen.app->RunFrame(1 / 60.0);
  }
}

}  // namespace

BENCHMARK(OpenPetRoom)->Unit(benchmark::kMillisecond);
BENCHMARK(DropThirtyThings)->Unit(benchmark::kMillisecond);
