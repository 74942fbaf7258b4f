// The lists in the pet's room, and the positions of its items, which are kept between visits.
#include "engine/values/Log.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

bool PetScene::ShouldAddAccessoryToScene(const PetAccessory& item) const {
  if (!item.Fits(currentPet->data)) return false;
  if (item.season == Constants::Season::Christmas) return accessoriesPurchased.Has(item.jsonPropertyName);
  return item.season == Constants::Season::None || std::ranges::count(Util::GetActiveSeasons(), item.season) > 0;
}

void PetScene::InitialiseAccessories() {
  std::vector<PetAccessory> items = AllAccessories();
  if (!IsPandasHall()) std::ranges::reverse(items);
  for (const PetAccessory& item : items)
    if (ShouldAddAccessoryToScene(item)) InitialiseAccessory(item, false);
}

Ref<PetAccessoryView> PetScene::CreateAccessoryView(const PetAccessory& part, const Ref<ScrollView>& list,
                                                    Ref<SceneObject> anchor) {
  const bool isToy = part.name == "FidgetSpinner" || part.name == "Headphones";
  const Ref<SceneObject> slot = Instantiate({"rewards/PetSlot"}, &*list->content);
  slot->name = part.name + "Placeholder";
  const auto view = Instantiate<PetAccessoryView>({"rewards/" + (isToy ? part.name : "PetAccessoryView")}, &*slot);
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

void PetScene::InitialiseAccessory(const PetAccessory& part, bool addToTop) {
  const Ref<SceneObject> anchor = part.position == "Drop"   ? Ref<SceneObject>()
                                  : part.hasPositionInScene ? SceneAnchor(part.name)
                                                            : currentPet->GetAccessoryPosition(part);
  const Ref<PetAccessoryView> view = CreateAccessoryView(part, accessoriesList, anchor);
  accessoryViews.push_back(view);
  if (addToTop) view->positionInList->SetAsFirstSibling();

  const std::string& key = part.jsonPropertyName;
  const bool owned = accessoriesPurchased.Has(key) ||
                     (!part.jsonSisterPropertyName.empty() && accessoriesPurchased.Has(part.jsonSisterPropertyName));
  const bool onScreen = accessoriesOnScreen.Has(key), saved = HasSavedPosition(key);
  if (onScreen && anchor) {
    if (!currentPet->data.isRobot || IsPartsParentAttached(part.type)) view->InitialiseInPosition();
  } else if (saved && (owned || onScreen)) {
    view->DropAccessory(false);
    RestorePosition(*view->object, accessoryPositionOnScreen[key]);
  } else if (onScreen) {
    view->DropAccessory(false);
    view->object->SetLocalPosition({std::lerp(edgeOfAccessoriesList, screenSizeX, float(Random::Fraction())), 0});
    view->object->SetRotation(float(Random::Whole(0, 359)));
  } else if (!owned) {
    view->SetLocked(true);
  }
}

void PetScene::AddAccessory(const std::string& key) {
  const Json stored = CurrentStateManager::GetJsonProperty(StateKeys::accessoriesPurchased);
  if (stored.IsObject()) accessoriesPurchased = stored.Copy();
  const auto item = std::ranges::find(catalogue.accessories, key, &PetAccessory::jsonPropertyName);
  const auto isThere = [&](const Ref<PetAccessoryView>& view) { return view->data.jsonPropertyName == key; };
  if (!currentPet || item == catalogue.accessories.end() || std::ranges::any_of(accessoryViews, isThere)) return;
  InitialiseAccessory(*item, true);
}

void PetScene::InitialiseTools() {
  for (const Ref<Tool>& tool : allTools) {
    if (!HasSavedPosition(tool->Key())) continue;
    tool->DropTool(false);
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
  const float most = std::max(0.f, content.Height() - shownList->object->Height());
  const float y = content.AnchoredPosition().y + float(items) * content.Height() / float(content.ChildCount());
  audioManager->menuClick->Play();
  shownList->Stop();
  Tweens::StopTweensOf(content);
  Tweens::MoveAnchoredYTo(content, std::clamp(y, 0.f, most), 1);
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

Json PetScene::PositionToJson(const SceneObject& thing) const {
  const Vec2 place = thing.LocalPosition();
  const float x = std::clamp((place.x - edgeOfAccessoriesList) / (screenSizeX - edgeOfAccessoriesList), 0.f, 1.f);
  const float y = std::clamp((place.y + screenSizeY) / (2 * screenSizeY), 0.f, 1.f);
  return Json::Object({{"position", Json::List({x, y})}, {"rotation", thing.Rotation()}});
}

namespace Pets {
static bool IsValidPosition(const Json& entry) {
  const std::vector<Json> position = entry["position"].Items();
  return position.size() == 2 && position[0].ToDouble() && position[1].ToDouble();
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
  const std::vector<Json> position = entry["position"].Items();
  const float x = std::lerp(edgeOfAccessoriesList, screenSizeX, std::clamp(position[0].As(0.f), 0.f, 1.f));
  const float y = std::lerp(-screenSizeY, screenSizeY, std::clamp(position[1].As(0.f), 0.f, 1.f));
  thing.SetRotation(entry.Get("rotation", 0.f));
  const Transform turned = Transform::Of({}, thing.Rotation(), thing.Size());
  const float reach = (std::abs(turned.a) + std::abs(turned.c)) / 2;
  thing.SetLocalPosition({std::max(std::min(x, screenSizeX - reach), edgeOfAccessoriesList + reach),
                          y + (y > 0 ? -0.25f : 0.25f) * screenSizeY});
}

void PetScene::UpdateAccessoryPositionsInJson() {
  if (!currentPet) return;
  // Items that are gliding to their anchor, hook or list count as having arrived.
  const auto isFree = [&](const SceneObject& thing) {
    return thing.IsInSubtreeOf(*foreground) && thing.Get<RigidBody>()->body != BodyKind::Static;
  };
  // Start with a copy, so that items that aren't shown in this visit, such as seasonal ones, keep their entries.
  Json places = accessoryPositionOnScreen.Copy();
  const auto note = [&](const std::string& key, const SceneObject& thing, bool isLoose) {
    if (isLoose) places.Set(key, PositionToJson(thing));
    else if (Pets::IsValidPosition(places[key])) places.Remove(key);
  };
  for (const Ref<Tool>& tool : allTools) note(tool->Key(), *tool->object, isFree(*tool->object));
  for (const auto* views : {&accessoryViews, &partViews}) {
    for (const Ref<PetAccessoryView>& view : *views) {
      const std::string& key = view->data.jsonPropertyName;
      const bool isLoose = isFree(*view->object) && view->data.parent.empty();
      note(key, *view->object, isLoose);
      if (!isLoose) continue;
      if (const std::optional<int> paint = PaintIndexOf(*view)) places[key].Set("color", *paint);
      accessoriesOnScreen.Remove(key);
    }
  }
  CurrentStateManager::SetJsonProperty("accessoryPositionOnScreen", places, "versioned");
  SaveAccessoriesOnScreen();
}

void PetScene::SaveAccessoriesOnScreen() {
  CurrentStateManager::SetJsonProperty("accessoryIsOnScreen", accessoriesOnScreen, "versioned");
}
