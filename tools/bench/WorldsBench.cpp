// Measures the reward worlds: how long one takes to open with everything owned, and a frame while 30 things fall or the
// map zooms.
#include "Measure.h"
#include "engine/objects/Stage.h"
#include "rewards/pets/room/PetScene.h"
#include "rewards/wizard/WizardScene.h"
#include "state/document/CurrentStateManager.h"
#include "travels/MyTravelsScene.h"

namespace {

void OwnAllForThePet() {
  const PetCatalogue all = PetCatalogue::Load();
  Json owned = Json::Object();
  for (const auto& things : {all.accessories, all.robotParts})
    for (const PetAccessory& thing : things) owned.Set(thing.jsonPropertyName, true);
  CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased.In("maths"), owned);
  CurrentStateManager::SetJsonProperty(StateKeys::pet, std::string("RobotHeadOne"));
}

void OwnAllForTheWizard() {
  for (const Potion& potion : Potion::All()) WizardScene::Store("potionsOwned", potion.key, 10);
  for (const char* thing : {"cauldron", "wizardHat", "broom", "magicStaff", "longStaff"})
    WizardScene::Store("accessoriesPurchased", thing, true);
  for (const char* thing : {"wizardHat", "broom"}) WizardScene::Store("accessoryIsOnScreen", thing, true);
  CurrentStateManager::SetJsonProperty("wizardLastMessageShown", 1, "spell");
}

void OpenFullWorld(benchmark::State& state, const char* product, const char* scene, void (*ownAll)()) {
  BenchedApp app(product);
  app.Open("MainMenu");
  ownAll();
  MeasureLongest(state, [&] { app.Load(scene); });
}

Vec2 PositionInTheAir(int thing) { return {-810 + 180 * float(thing % 10), -100 + 230 * float(thing / 10)}; }

// Returns true every 1.5 seconds.
bool ShouldDropAgain(int frame) { return frame % 90 == 0; }

void DropThirtyThings(benchmark::State& state) {
  BenchedApp app;
  OwnAllForThePet();
  app.Open("Pet");
  const auto room = Stage::Scene().GetInSubtree<PetScene>();
  room->Animation("SoapBubbles")->object->SetActive(true);
  MeasureFrames(state, app, [&](int frame) {
    if (!ShouldDropAgain(frame)) return;
    for (int i = 0; i < 30; ++i) {
      const Ref<PetAccessoryView> view = room->accessoryViews.at(size_t(i));
      view->DropAccessory(false);
      view->object->SetLocalPosition(PositionInTheAir(i));
    }
  });
}

void DropThirtyPotions(benchmark::State& state) {
  BenchedApp app("spell");
  OwnAllForTheWizard();
  app.Open("Wizard");
  const auto room = Stage::Scene().GetInSubtree<WizardScene>();
  ParticleManager::Copy(*room->particleManager->bubbling, *room->cauldronParticlePosition);
  MeasureFrames(state, app, [&](int frame) {
    if (!ShouldDropAgain(frame)) return;
    for (int i = 0; i < 30; ++i) {
      const Ref<PotionView> potion = room->potions.at(size_t(i));
      potion->object->SetParent(room->foreground.Get());
      potion->object->SetLocalPosition(PositionInTheAir(i));
      potion->DropPotion();
    }
  });
}

Ref<MyTravelsScene> OpenMap(BenchedApp& app) {
  app.Open("MyTravels");
  const auto travels = Stage::Scene().GetInSubtree<MyTravelsScene>();
  travels->okPopup->ClosePopup();
  app.Wait(1);
  return travels;
}

// Zooms in and out without stopping, because the map is redrawn whenever it stops.
void ZoomMap(benchmark::State& state) {
  BenchedApp app("english");
  const Ref<MyTravelsScene> travels = OpenMap(app);
  MeasureFrames(state, app, [&](int frame) {
    const bool startsZoom = frame % 15 == 0;
    const bool isZoomingIn = frame % 90 < 45;
    if (startsZoom) travels->map->Zoom(isZoomingIn ? 1.5f : 0.667f);
  });
}

// Measures the longest frame until the map has come to rest and is sharp again.
void ZoomMapToRest(benchmark::State& state) {
  BenchedApp app("english");
  const Ref<MyTravelsScene> travels = OpenMap(app);
  double longest = 0;
  for (auto _ : state) {
    travels->map->Zoom(1.5f);
    for (int frame = 0; frame < framesPerSecond; ++frame)
      longest = std::max(longest, MillisecondsOf([&] { app.Frame(); }));
  }
  state.counters["ms"] = longest;
}

// Measures the peak during the flight. It ends close above the country, where the map is at its largest.
void MemoryOfAFlight(benchmark::State& state) {
  BenchedApp app("english");
  app.Open("MainMenu");
  CurrentStateManager::SetJsonProperty("points", 1000, "english");
  const Ref<MyTravelsScene> travels = OpenMap(app);
  travels->CountryClicked(travels->mapCountries->object->Find("colombia")->Get<CountryInformation>());
  app.Wait(1);
  travels->yesOrNoPopup->yesButton->Press();
  double most = 0;
  for (auto _ : state) {
    for (int frame = 0; frame < 12 * 30; ++frame) {
      app.Frame(1.0 / 30);
      most = std::max(most, OwnMegabytes());
    }
  }
  if (!travels->pinSelection->IsActive()) return state.SkipWithError("the plane has not arrived");
  state.counters["MB"] = most;
}

BENCHMARK_CAPTURE(OpenFullWorld, pet, "maths", "Pet", OwnAllForThePet)->Iterations(1);
BENCHMARK_CAPTURE(OpenFullWorld, wizard, "spell", "Wizard", OwnAllForTheWizard)->Iterations(1);
BENCHMARK(DropThirtyThings)->Iterations(200);
BENCHMARK(DropThirtyPotions)->Iterations(200);
BENCHMARK(ZoomMap)->Iterations(200);
BENCHMARK(ZoomMapToRest)->Iterations(4);
BENCHMARK(MemoryOfAFlight)->Iterations(1);

}  // namespace
