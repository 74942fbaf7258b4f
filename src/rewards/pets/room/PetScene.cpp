#include "rewards/pets/room/PetScene.h"

#include "badges/BadgeManager.h"
#include "core/Util.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/calendar/Winter.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"

COMPONENT(PetScene)

namespace Pets {
namespace {

Json CopyStoredObject(const std::string& key) {
  const Json stored = CurrentStateManager::GetJsonProperty(key, productSection);
  return stored.IsObject() ? stored.Copy() : Json::Object();
}

// Converts the name list of older documents. Otherwise, it would count as empty, and be lost with the next purchase.
void MigrateAccessoryList() {
  const Json stored = CurrentStateManager::GetJsonProperty(StateKeys::accessoriesPurchased);
  if (!stored.IsList()) return;
  Json things = Json::Object();
  for (const Json& name : stored.Items())
    if (name.IsString()) things.Set(name.As<std::string>(), true);
  CurrentStateManager::SetJsonProperty(StateKeys::accessoriesPurchased, things);
}

// Not a member, as it outlives the scene.
Task<void> UpdateBadges(bool isPanda) {
  if (!isPanda) co_await BadgeManager::UpdateBadgeProgress("ROBOTBUILDER");
  co_await BadgeManager::UpdateBadgeProgress(isPanda ? "ACCESSORIESTABLES" : "ACCESSORIESMATHS");
}

// Returns the parts of the document that this room shows, as text for comparing.
std::string RoomStateText() {
  std::string text = CurrentStateManager::GetJsonProperty<std::string>(StateKeys::pet);
  for (const char* member : {"accessoryIsOnScreen", "accessoryPositionOnScreen"})
    text += CurrentStateManager::GetJsonProperty(member, productSection).Write();
  return text + CurrentStateManager::GetJsonProperty("robotHeadColour", "maths").Write();
}

}  // namespace
}  // namespace Pets

void PetScene::Start() {
  catalogue = PetCatalogue::Load();
  SetUpRoom();
  SetUpScene();
  openedAt = Days::Now();
  snowGenerator->SetActive(Winter::IsDecember());
  AutosaveRoom();
}

// Saves while the child is playing, because a device may close the app without warning, and Safari drops what is saved
// while a page is closing. Saving takes a moment, so it waits until nothing moves.
Task<void> PetScene::AutosaveRoom() {
  std::string savedState = Pets::RoomStateText();
  std::string previousState = savedState;
  while (true) {
    co_await Seconds(1);
    UpdateAccessoryPositionsInJson();
    const std::string state = Pets::RoomStateText();
    const bool isStill = state == previousState;
    previousState = state;
    if (!isStill || state == savedState) continue;

    UserManager::SaveStudentOnDevice();
    savedState = state;
  }
}

void PetScene::SetUpRoom() {
  LayoutNow(*object);
  jukebox->jukeboxIconTab->onPressed.Add(this, [this] { JukeboxClicked(); });
  if (IsPandasHall()) return;

  winterCalendar->onAccessoryGiven.Add(this, [this](const std::string& key) { AddAccessory(key); });
  const bool isChristmasSeason = std::ranges::count(Util::GetActiveSeasons(), Constants::Season::Christmas) > 0;
  winterCalendarIcon->SetActive(isChristmasSeason);

  FillBoxes();
  FillPaintShelf();
  allTools = tools->GetAllInSubtree<Tool>();
  for (const Ref<Tool>& tool : allTools) tool->petScene = this;
  choosePet->petScene = this;
  choosePet->petsToChooseFrom = catalogue.pets;
  std::erase_if(choosePet->petsToChooseFrom, [](const Pet& pet) { return pet.isPanda; });
}

void PetScene::LoadAccessoryState() {
  accessoriesOnScreen = Pets::CopyStoredObject("accessoryIsOnScreen");
  accessoryPositionOnScreen = Pets::CopyStoredObject("accessoryPositionOnScreen");
  accessoriesPurchased = Pets::CopyStoredObject("accessoriesPurchased");
  for (auto& [key, bought] : accessoriesPurchased.Members())
    if (key != "jukebox" && !catalogue.Contains(key)) Log::Warning("The pet's room has no thing called {}", key);
}

void PetScene::SetUpScene() {
  Pets::MigrateAccessoryList();
  if (!IsPandasHall()) WinterCalendar::RemoveWinterContentFromJsonIfRequired();
  LoadAccessoryState();
  CalculateScreenSize();
  UpdateJukeboxIcon();

  const std::string name = IsPandasHall() ? "Panda" : CurrentStateManager::GetJsonProperty(StateKeys::pet);
  const std::optional<Pet> pet = catalogue.FindPet(name);
  const bool livesHere = pet && pet->isPanda == IsPandasHall();
  if (!livesHere) {
    if (!name.empty()) Log::Warning("There is no pet called {}", name);
    if (choosePet) choosePet->OpenChooseAPet("");
    return;
  }

  ShowPet(*pet);
  InitialiseAccessories();
  InitialiseTools();
  InitialiseAnimations();
}

void PetScene::ShowPet(const Pet& pet) {
  currentPet = Instantiate<PetView>({"rewards/PetView"}, &*petPosition);
  currentPet->Show(pet);
  expressions = ChangeExpressions();
  closeAccessoryListButton->SetActive(pet.isRobot || pet.isPanda);

  if (pet.isPanda) {
    const bool hasBoughtNothing = accessoriesPurchased.Size() == 0;
    if (hasBoughtNothing) Pets::PulseUntilTapped(*pandaShopButton);
    ShowWelcomeOnce("pandaLastMessageShown", "tables", Terms::pandaWelcomeToPanda(), Terms::pandaIntroductionMessage());
  } else {
    SetBoxStatus(pet.isRobot);
    SetOpenList(pet.isRobot ? Ref<ScrollView>() : accessoriesList);
    if (pet.isRobot) SetUpRobot();
  }
}

void PetScene::ShowWelcomeOnce(const std::string& key, StateSection section, std::string title, std::string message) {
  const bool isAlreadyShown = CurrentStateManager::GetJsonProperty<int64_t>(key, section, -1) != -1;
  if (isAlreadyShown) return;

  const auto remember = [key, section] {
    CurrentStateManager::SetJsonProperty(key, Clock::UnixSeconds(), section);
    UserManager::SaveStudentSoon();
  };
  okPopup->ShowPopup({.title = std::move(title), .message = std::move(message), .okButtonOnClick = {this, remember}});
}

Routine PetScene::ChangeExpressions() {
  while (true) {
    const int face = Random::Whole(0, PetView::faceCount);
    currentPet->ShowExpression(PetView::Face(face));
    co_await Seconds(3);
  }
}

// What the pet wears stays in the document, and the next pet wears whatever fits.
void PetScene::RemoveCurrentPet() {
  if (!currentPet) return;
  expressions.Stop();

  // Put the items away first, so that only loose tools and robot parts keep their positions. They'll be there again
  // for the next pet, the parts only for a robot.
  for (const Ref<PetAccessoryView>& view : accessoryViews) view->InitialiseInList();
  UpdateAccessoryPositionsInJson();
  for (const Ref<Tool>& tool : allTools) tool->PutInPosition();

  DestroyAccessories();
  Destroy(currentPet->object);
  Destroy(polishSparkle);
  currentlyOpenBox = {};
  audioManager->StopAccessorySounds();
}

void PetScene::DestroyAccessories() {
  for (auto* views : {&accessoryViews, &partViews}) {
    for (const Ref<PetAccessoryView>& view : std::exchange(*views, {})) {
      const Ref<SceneObject> slot = view->positionInList;
      Destroy(view->object);
      Destroy(slot);
    }
  }
}

void PetScene::SettingsButtonPressed() {
  if (currentPet) choosePet->OpenChooseAPet(currentPet->data.name);
}

// Adapts the room when the window is resized.
void PetScene::Update() {
  const Vec2 knownSize = Vec2(screenSizeX, screenSizeY) * 2;
  if (object->Size() != knownSize) CalculateScreenSize();
}

void PetScene::CalculateScreenSize() {
  constexpr float floorDepth = 0.95f;  // as a fraction of the distance from the middle to the edge
  const float oldScreenSizeY = screenSizeY;
  screenSizeX = object->Width() / 2;
  screenSizeY = object->Height() / 2;
  edgeOfAccessoriesList = accessories->Width() - screenSizeX;
  PlaceWalls(floorDepth);
  MoveLooseItemsInwards(floorDepth * (oldScreenSizeY - screenSizeY));
}

// Puts colliders around the room, and along the edge of the accessory list.
void PetScene::PlaceWalls(float floorDepth) {
  const float halfWidth = screenSizeX;
  const float halfHeight = floorDepth * screenSizeY;
  const float listEdge = accessories->Width() / 2;
  screenBoundsEdgeCollider->colliderPoints = {{-halfWidth, halfHeight},
                                              {halfWidth, halfHeight},
                                              {halfWidth, -halfHeight},
                                              {-halfWidth, -halfHeight},
                                              {-halfWidth, halfHeight}};
  accessoriesEdgeCollider->colliderPoints = {{listEdge, screenSizeY}, {listEdge, -screenSizeY}};
}

// Moves loose items with the floor or the ceiling, whichever is nearer. If the window has grown, `distance` is
// negative, and they move outwards.
void PetScene::MoveLooseItemsInwards(float distance) {
  for (const Ref<SceneObject>& thing : foreground->Children()) {
    const bool isMovedByPhysics = thing->Get<RigidBody>()->body == BodyKind::Dynamic;
    if (!isMovedByPhysics) continue;
    const Vec2 oldPosition = thing->LocalPosition();
    const float outwards = std::copysign(1.f, oldPosition.y);  // up or down
    const Vec2 position = oldPosition - Vec2(0, outwards * distance);
    thing->SetLocalPosition(IsOffScreen(position) ? Vec2() : position);
  }
}

void PetScene::OnPauseChanged(bool paused) {
  if (paused) UpdateAccessoryPositionsInJson();
}

void PetScene::Exit() {
  if (SceneParameters::sceneLoading) return;
  UpdateAccessoryPositionsInJson();
  AnalyticsManager::LogTimeSpentOnPage(AnalyticsPage(), Days::Now() - openedAt);
  Pets::UpdateBadges(IsPandasHall());
  SceneParameters::LoadScene("MainMenu");
}
