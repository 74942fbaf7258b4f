// The robot's boxes, which become available one after the other as it's built, and its paint.
#include "engine/values/Log.h"
#include "localisation/Terms.h"
#include "rewards/pets/room/PetScene.h"
#include "state/document/CurrentStateManager.h"

void PetScene::FillBoxes() {
  const auto fill = [this](Box& box, const Ref<ScrollView>& list, const char* kind) {
    box.petScene = this;
    box.list = list;
    for (const PetAccessory& part : catalogue.robotParts)
      if (part.type.ends_with(kind)) box.items.push_back(part);
  };
  fill(*bodyPartsBox, bodyPartsList, "Body");
  fill(*armsBox, armsList, "Arm");
  fill(*legsBox, legsList, "Leg");
  fill(*handsBox, handsList, "Hand");
  fill(*feetBox, feetList, "Foot");
  fill(*accessoriesBox, accessoriesList, "Accessory");
  for (const PaintRecord& paint : catalogue.paints) {
    sprayPaints.push_back(Instantiate<SprayPaint>({"rewards/SprayPaint"}, &*paintShelf));
    sprayPaints.back()->petScene = this;
    sprayPaints.back()->SetUp(paint);
  }
}

void PetScene::SetBoxStatus(bool active) {
  accessoriesBox->object->Parent()->SetActive(active);
  paintShelf->SetActive(active);
}

void PetScene::SetUpRobot() {
  const auto isBody = [](const auto& member) { return member.first.contains("bodyParts"); };
  if (std::ranges::none_of(accessoriesPurchased.Members(), isBody)) {
    ShowWelcomeOnce("robotLastMessageShown", "maths", Terms::robotWelcomeToRobot(), Terms::robotIntroductionMessage());
    Pets::PulseUntilTapped(*bodyPartsBox->boxButton);
  }
  for (const Ref<SprayPaint>& paint : sprayPaints) paint->SetLocked(!accessoriesPurchased.Has(paint->jsonPropertyName));
  RestorePaint(currentPet->layerTwo, CurrentStateManager::GetJsonProperty("robotHeadColour", "maths"), true);
  for (const Ref<Box>& box : PartBoxes())
    for (const PetAccessory& part : box->items) InitialiseRobotPart(*box, part);
  UpdateClickableBoxes();
}

void PetScene::InitialiseRobotPart(const Box& box, const PetAccessory& part) {
  const Ref<PetAccessoryView> view = CreateAccessoryView(part, box.list, currentPet->GetRobotPartPosition(part));
  partViews.push_back(view);
  const std::string& key = part.jsonPropertyName;
  if (!accessoriesPurchased.Has(key)) return view->SetLocked(true);
  // Put this part on even if the part above it is missing: an arm stays on if the body is removed, and a hand if the
  // other arm is removed.
  if (accessoriesOnScreen.Has(key) && view->positionInScene->ChildCount() == 0) {
    view->InitialiseInPosition();
    RestorePaint(view->layerTwo, accessoriesOnScreen[key], false);
  } else if (HasSavedPosition(key)) {
    view->DropAccessory(false);
    RestorePosition(*view->object, accessoryPositionOnScreen[key]);
    RestorePaint(view->layerTwo, accessoryPositionOnScreen[key]["color"], false);
  } else {
    view->RemoveAccessoryIsOnScreen();
  }
}

void PetScene::UpdateClickableBoxes() {
  if (!currentPet->data.isRobot) return;
  PetView& robot = *currentPet;
  robot.UpdateCurrentPartsOnRobot();
  const bool hasBody = robot.Has("Body");
  const struct {
    Ref<Box> box;
    bool available, wiggles;
  } boxes[] = {{bodyPartsBox, true, !hasBody},
               {armsBox, hasBody, !robot.HasBoth("Arm")},
               {legsBox, hasBody, !robot.HasBoth("Leg")},
               {handsBox, robot.HasBoth("Arm"), hasBody && !robot.HasBoth("Hand")},
               {feetBox, robot.HasBoth("Leg"), hasBody && !robot.HasBoth("Foot")},
               {accessoriesBox, robot.Has("All"), true}};
  for (auto& [box, available, wiggles] : boxes) {
    box->ShowState(available, box == currentlyOpenBox);
    box->shouldWiggle = wiggles;
    box->HandleSequence();
  }
}

void PetScene::CloseBox() {
  if (!currentlyOpenBox) return;
  audioManager->PlayRandom(audioManager->closeBox);
  currentlyOpenBox = {};
  UpdateClickableBoxes();
  SetOpenList({});
}

// --- Paint

// Older documents store the name of a colour, newer ones its index. `true` means that the part has no paint.
void PetScene::RestorePaint(const Ref<Image>& layer, const Json& stored, bool save) {
  currentPet->selectedPartImage = layer;
  if (stored.IsString()) ChangeColor(-1, stored.As<std::string>(), save);
  else if (stored.GetKind() == Json::Kind::Integer) ChangeColor(stored.As(0), "", save);
  currentPet->selectedPartImage = {};
}

void PetScene::SprayPaintOnClick(const SprayPaint& paint) {
  if (currentPet->selectedPartImage) audioManager->PlayRandom(audioManager->spray);
  ChangeColor(paint.index, "", true);
}

void PetScene::ChangeColor(int index, const std::string& colorName, bool saveJsonProperty) {
  const Ref<Image> layer = currentPet->selectedPartImage;
  if (!layer) return;
  const auto paint = std::ranges::find_if(sprayPaints, [&](const Ref<SprayPaint>& can) {
    return index == -1 ? can->colorJsonPropertyName == colorName : can->index == index;
  });
  if (paint == sprayPaints.end())
    return Log::Warning("There is no paint {}", index == -1 ? colorName : std::to_string(index));
  layer->SetColor((*paint)->Colour());
  if (!saveJsonProperty) return;
  const Ref<PetAccessoryView> part = layer->object->Parent()->Get<PetAccessoryView>();
  if (!part) CurrentStateManager::SetJsonProperty("robotHeadColour", (*paint)->index, "maths");
  else if (part->inPosition) part->AddAccessoryIsOnScreen();  // the paint of loose parts is saved with their position
}

std::optional<int> PetScene::PaintIndexOf(const PetAccessoryView& view) const {
  for (const Ref<SprayPaint>& paint : sprayPaints)
    if (view.data.isRobotPart && paint->Colour() == view.layerTwo->GetColor()) return paint->index;
  return {};
}
