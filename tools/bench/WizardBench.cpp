// How long until the wizard's room stands with everything owned, and what a picture costs while 30 potions fall.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/App.h"
#include "core/Deployment.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "rewards/wizard/WizardScene.h"
#include "state/document/CurrentStateManager.h"

namespace {

struct WizardOnScreen {
  std::string folder = "build/bench-wizard";
  std::unique_ptr<Application> app;

  static void OwnEverything() {
    for (const Potion& potion : Potion::All()) WizardScene::Store("potionsOwned", potion.key, 10);
    for (const char* thing : {"cauldron", "wizardHat", "broom", "magicStaff", "longStaff"})
      WizardScene::Store("accessoriesPurchased", thing, true);
    for (const char* thing : {"wizardHat", "broom"}) WizardScene::Store("accessoryIsOnScreen", thing, true);
    CurrentStateManager::SetJsonProperty("wizardLastMessageShown", 1, "spell");
  }

  WizardOnScreen() {
    Deployment::Get() = {};
    Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
    Deployment::Get().encryptionIV = "fedcba9876543210";
    app = StartApp({.product = "spell",
                    .dataFolder = folder,
                    .firstScene = "Wizard",
                    .window = Window::Kind::Offscreen,
                    .whenSignedIn = OwnEverything});
    for (int i = 0; i < 240; i++) app->RunFrame(1 / 60.0);
  }
  ~WizardOnScreen() {
    app.reset();
    std::filesystem::remove_all(folder);
  }
  static Ref<WizardScene> Room() { return Stage::Scene().GetBelow<WizardScene>(); }
};

void OpenWizardRoom(benchmark::State& state) {
  WizardOnScreen screen;
  for (auto _ : state) {
    Ref<WizardScene> before = screen.Room();
    Scenes::Load("Wizard");
    while (before) screen.app->RunFrame(1 / 60.0);
  }
}

void DropThirtyPotions(benchmark::State& state) {
  WizardOnScreen screen;
  const Ref<WizardScene> room = screen.Room();
  ParticleManager::Copy(*room->particleManager->bubbling, *room->cauldronParticlePosition);
  int frame = 0;
  for (auto _ : state) {
    for (int i = 0; i < 30 && frame % 120 == 0; ++i) {
      const Ref<PotionView> potion = room->potions.at(size_t(i));
      potion->object->SetParent(room->foreground.Get());
      potion->object->SetLocalPosition({-810 + 180 * float(i % 10), -100 + 230 * float(i / 10)});
      potion->DropPotion();
    }
    ++frame;
    screen.app->RunFrame(1 / 60.0);
  }
}

}  // namespace

BENCHMARK(OpenWizardRoom)->Unit(benchmark::kMillisecond);
BENCHMARK(DropThirtyPotions)->Unit(benchmark::kMillisecond);
