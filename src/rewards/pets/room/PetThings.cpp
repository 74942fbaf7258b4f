// The lists in the pet's room, and the positions of its items, which are kept between visits.
#include "engine/values/Log.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

// Returns true if the list offers this item to the current pet.
bool PetScene::ShouldAddAccessoryToScene(const PetAccessory& item) const {
  if (!item.Fits(currentPet->data)) return false;

  // The winter calendar's gifts can't be bought, so they are only listed once the child has them.
  const bool isFromCalendar = item.season == Constants::Season::Christmas;
  if (isFromCalendar) return accessoriesPurchased.Has(item.jsonPropertyName);

  const bool isForAllYear = item.season == Constants::Season::None;
  return isForAllYear || std::ranges::count(Util::GetActiveSeasons(), item.season) > 0;
}

void PetScene::InitialiseAccessories() {
  std::vector<PetAccessory> items = AllAccessories();
  if (!IsPandasHall()) std::ranges::reverse(items);
  for (const PetAccessory& item : items)
    if (ShouldAddAccessoryToScene(item)) InitialiseAccessory(item, /*addToTop=*/false);
}

static std::string LayoutOf(const PetAccessory& item) {
  const bool isToy = item.name == "FidgetSpinner" || item.name == "Headphones";
  return isToy ? item.name : "PetAccessoryView";
}

Ref<PetAccessoryView> PetScene::CreateAccessoryView(const PetAccessory& part, const Ref<ScrollView>& list,
                                                    Ref<SceneObject> anchor) {
  const Ref<SceneObject> slot = Instantiate({"rewards/PetSlot"}, &*list->content);
  slot->name = part.name + "Placeholder";
  const auto view = Instantiate<PetAccessoryView>({"rewards/" + LayoutOf(part)}, &*slot);

  view->petScene = this;
  view->data = part;
  view->listScrollView = list;
  view->positionInList = slot;
  view->placeholder = slot->Get<Image>();
  view->positionInScene = anchor;
  view->SetUp(anchor ? anchor->Size() : Vec2(150, 150));
  view->InitialiseInList();
  return view;
}

// Returns the item's place on the pet or in the room, or null if it can only lie around.
Ref<SceneObject> PetScene::AnchorOf(const PetAccessory& item) const {
  if (item.position == "Drop") return {};
  return item.hasPositionInScene ? SceneAnchor(item.name) : currentPet->GetAccessoryPosition(item);
}

void PetScene::InitialiseAccessory(const PetAccessory& part, bool addToTop) {
  const Ref<PetAccessoryView> view = CreateAccessoryView(part, accessoriesList, AnchorOf(part));
  accessoryViews.push_back(view);
  if (addToTop) view->positionInList->SetAsFirstSibling();
  RestoreAccessory(*view);
}

// Puts the item on its anchor or into the room if the child's document says so. Locks it if it hasn't been bought.
void PetScene::RestoreAccessory(PetAccessoryView& view) {
  const std::string& key = view.data.jsonPropertyName;
  const std::string& sisterKey = view.data.jsonSisterPropertyName;
  const bool isBought = accessoriesPurchased.Has(key) || (!sisterKey.empty() && accessoriesPurchased.Has(sisterKey));
  const bool isOnScreen = accessoriesOnScreen.Has(key);
  const bool hasPosition = HasSavedPosition(key);
  if (isOnScreen && view.positionInScene) {
    const bool canBeWorn = !currentPet->data.isRobot || IsPartsParentAttached(view.data.type);
    if (canBeWorn) view.InitialiseInPosition();
  } else if (hasPosition && (isBought || isOnScreen)) {
    view.DropAccessory(/*setVelocity=*/false);
    RestorePosition(*view.object, accessoryPositionOnScreen[key]);
  } else if (isOnScreen) {
    DropAnywhere(view);  // its position is missing
  } else if (!isBought) {
    view.SetLocked(true);
  }
}

void PetScene::DropAnywhere(PetAccessoryView& view) {
  view.DropAccessory(/*setVelocity=*/false);
  view.object->SetLocalPosition({std::lerp(edgeOfAccessoriesList, screenSizeX, float(Random::Fraction())), 0});
  view.object->SetRotation(float(Random::Whole(0, 359)));
}

// Lists an item that the winter calendar has just given to the child. The calendar has already added it to the child's
// document, so the copy in this room has to be updated first.
void PetScene::AddAccessory(const std::string& key) {
  const Json stored = CurrentStateManager::GetJsonProperty(StateKeys::accessoriesPurchased);
  if (stored.IsObject()) accessoriesPurchased = stored.Copy();
  if (!currentPet) return;  // the list is filled once the child has chosen a pet

  const auto item = std::ranges::find(catalogue.accessories, key, &PetAccessory::jsonPropertyName);
  const bool isKnown = item != catalogue.accessories.end();
  const bool isAlreadyListed = std::ranges::any_of(
      accessoryViews, [&](const Ref<PetAccessoryView>& view) { return view->data.jsonPropertyName == key; });
  if (isKnown && !isAlreadyListed) InitialiseAccessory(*item, /*addToTop=*/true);
}

void PetScene::InitialiseTools() {
  for (const Ref<Tool>& tool : allTools) {
    if (!HasSavedPosition(tool->Key())) continue;
    tool->DropTool(/*setVelocity=*/false);
    RestorePosition(*tool->object, accessoryPositionOnScreen[tool->Key()]);
  }
}

// --- The panel

void PetScene::SetOpenList(const Ref<ScrollView>& list) {
  shownList = list;
  for (auto& each : {accessoriesList, bodyPartsList, armsList, legsList, handsList, feetList})
    each->object->SetActive(each == list);
  accessories->SetActive(bool(list));
}

void PetScene::ShowListContaining(const PetAccessoryView& view) {
  if (!currentPet->data.isRobot) return SetOpenList(accessoriesList);
  for (const Ref<Box>& box : PartBoxes())
    if (box->list == view.listScrollView) return box->OpenBox();
  accessoriesBox->OpenBox();
}

void PetScene::CloseList() {
  if (currentlyOpenBox) return CloseBox();
  audioManager->menuClick->Play();
  SetOpenList({});
}

void PetScene::ArrowScroll(int items) {
  SceneObject& content = *shownList->content;
  if (content.ChildCount() == 0) return;

  const float distance = float(items) * content.Height() / float(content.ChildCount());
  const float maxY = std::max(0.f, content.Height() - shownList->object->Height());
  const float y = std::clamp(content.AnchoredPosition().y + distance, 0.f, maxY);
  audioManager->menuClick->Play();
  shownList->Stop();
  Tweens::StopTweensOf(content);
  Tweens::MoveAnchoredYTo(content, y, 1);
}

void PetScene::UpdateAnchorHint(const Ref<PetAccessoryView>& carried) {
  const Ref<SceneObject> anchor = carried ? carried->positionInScene : Ref<SceneObject>();
  anchorHint->object->SetActive(bool(anchor));
  if (!anchor) return;

  anchorHint->SetPicture(carried->placeholder->GetPicture());
  anchorHint->object->SetSize(anchor->Size());
  anchorHint->object->SetPosition(anchor->Position());
  anchorHint->object->SetRotation(anchor->Rotation());
}

// --- Positions

bool PetScene::IsXmasTreeIsInScene() const {
  const Ref<SceneObject> anchor = SceneAnchor("XmasTree");
  return anchor && anchor->ChildCount() > 0;
}

bool PetScene::IsOffScreen(Vec2 position) const {
  const float left = accessories->ActiveSelf() ? edgeOfAccessoriesList : -screenSizeX;
  return position.x < left || position.x > screenSizeX || std::abs(position.y) > screenSizeY;
}

void PetScene::RecentreIfOffScreen(RigidBody& body) const {
  SceneObject& thing = *body.object;
  const bool isLost = body.body == BodyKind::Dynamic && IsOffScreen(thing.LocalPosition());
  if (!isLost) return;
  body.Halt();
  thing.SetLocalPosition({});
}

// Stores the position as fractions of the room's size, because the window may have another size next time.
Json PetScene::PositionToJson(const SceneObject& thing) const {
  const Vec2 position = thing.LocalPosition();
  const float x = (position.x - edgeOfAccessoriesList) / (screenSizeX - edgeOfAccessoriesList);
  const float y = (position.y + screenSizeY) / (2 * screenSizeY);
  const Json fractions = Json::List({std::clamp(x, 0.f, 1.f), std::clamp(y, 0.f, 1.f)});
  return Json::Object({{"position", fractions}, {"rotation", thing.Rotation()}});
}

namespace Pets {
static bool IsValidPosition(const Json& entry) {
  const std::vector<Json> position = entry["position"].Items();
  return position.size() == 2 && position[0].ToDouble() && position[1].ToDouble();
}

// Returns half the width that a thing takes up at its current angle.
static float HalfWidthWhenTurned(const SceneObject& thing) {
  const Transform turned = Transform::Of({}, thing.Rotation(), thing.Size());
  return (std::abs(turned.a) + std::abs(turned.c)) / 2;
}
}  // namespace Pets

bool PetScene::HasSavedPosition(const std::string& key) const {
  if (!accessoryPositionOnScreen.Has(key)) return false;
  if (Pets::IsValidPosition(accessoryPositionOnScreen[key])) return true;
  Log::Warning("The stored position of {} is invalid", key);
  return false;
}

// Puts the item a little nearer to the middle, so that it falls back to the floor. If the window is narrower now, an
// item that was next to the list also has to move, because it would overlap the list.
void PetScene::RestorePosition(SceneObject& thing, const Json& entry) const {
  const std::vector<Json> fractions = entry["position"].Items();
  const float x = std::lerp(edgeOfAccessoriesList, screenSizeX, std::clamp(fractions[0].As(0.f), 0.f, 1.f));
  const float y = std::lerp(-screenSizeY, screenSizeY, std::clamp(fractions[1].As(0.f), 0.f, 1.f));
  thing.SetRotation(entry.Get("rotation", 0.f));

  const float halfWidth = Pets::HalfWidthWhenTurned(thing);
  const float xInRoom = std::max(std::min(x, screenSizeX - halfWidth), edgeOfAccessoriesList + halfWidth);
  const float shift = y > 0 ? -0.25f : 0.25f;
  thing.SetLocalPosition({xInRoom, y + shift * screenSizeY});
}

// Items that are gliding to their anchor, hook or list count as having arrived.
bool PetScene::IsLoose(const SceneObject& thing) const {
  return thing.IsInSubtreeOf(*foreground) && thing.Get<RigidBody>()->body != BodyKind::Static;
}

void PetScene::UpdateAccessoryPositionsInJson() {
  if (!currentPet) return;

  // Start with a copy, so that items that aren't shown in this visit, such as seasonal ones, keep their entries.
  Json positions = accessoryPositionOnScreen.Copy();
  const auto updateEntry = [&](const std::string& key, const SceneObject& thing, bool isLoose) {
    if (isLoose) positions.Set(key, PositionToJson(thing));
    else if (Pets::IsValidPosition(positions[key])) positions.Remove(key);  // keep what this version can't read
  };

  for (const Ref<Tool>& tool : allTools) updateEntry(tool->Key(), *tool->object, IsLoose(*tool->object));
  for (const auto* views : {&accessoryViews, &partViews}) {
    for (const Ref<PetAccessoryView>& view : *views) {
      const std::string& key = view->data.jsonPropertyName;
      const bool needsHolder = !view->data.parent.empty();  // a candle can't lie around
      const bool isLoose = IsLoose(*view->object) && !needsHolder;
      updateEntry(key, *view->object, isLoose);
      if (!isLoose) continue;

      if (view->paintIndex) positions[key].Set("color", *view->paintIndex);
      accessoriesOnScreen.Remove(key);
    }
  }
  CurrentStateManager::SetJsonProperty("accessoryPositionOnScreen", positions, productSection);
  SaveAccessoriesOnScreen();
}

void PetScene::SaveAccessoriesOnScreen() {
  CurrentStateManager::SetJsonProperty("accessoryIsOnScreen", accessoriesOnScreen, productSection);
}
