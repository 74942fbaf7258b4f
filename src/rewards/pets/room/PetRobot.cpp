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
}

void PetScene::FillPaintShelf() {
  for (const PaintRecord& paint : catalogue.paints) {
    const Ref<SprayPaint> can = Instantiate<SprayPaint>({"rewards/SprayPaint"}, &*paintShelf);
    sprayPaints.push_back(can);
    can->petScene = this;
    can->SetUp(paint);
  }
}

void PetScene::SetBoxStatus(bool active) {
  accessoriesBox->object->Parent()->SetActive(active);
  paintShelf->SetActive(active);
}

// Shows the child where to begin, until they have bought a body.
void PetScene::GreetNewRobot() {
  const auto isBody = [](const auto& member) { return member.first.contains("bodyParts"); };
  const bool hasBoughtBody = std::ranges::any_of(accessoriesPurchased.Members(), isBody);
  if (hasBoughtBody) return;
  ShowWelcomeOnce("robotLastMessageShown", "maths", Terms::robotWelcomeToRobot(), Terms::robotIntroductionMessage());
  Pets::PulseUntilTapped(*bodyPartsBox->boxButton);
}

void PetScene::SetUpRobot() {
  GreetNewRobot();
  for (const Ref<SprayPaint>& paint : sprayPaints) paint->SetLocked(!accessoriesPurchased.Has(paint->jsonPropertyName));
  const Json headPaint = CurrentStateManager::GetJsonProperty("robotHeadColour", "maths");
  RestorePaint(currentPet->layerTwo, headPaint, /*save=*/true);  // saving replaces the name in older documents

  for (const Ref<Box>& box : PartBoxes())
    for (const PetAccessory& part : box->items) InitialiseRobotPart(*box, part);
  UpdateClickableBoxes();
}

void PetScene::InitialiseRobotPart(const Box& box, const PetAccessory& part) {
  const Ref<PetAccessoryView> view = CreateAccessoryView(part, box.list, currentPet->GetRobotPartPosition(part));
  partViews.push_back(view);
  const std::string& key = part.jsonPropertyName;
  const bool isBought = accessoriesPurchased.Has(key);
  if (!isBought) return view->SetLocked(true);

  // Put this part on even if the part above it is missing: an arm stays on if the body is removed, and a hand if the
  // other arm is removed.
  const bool isAttached = accessoriesOnScreen.Has(key) && view->positionInScene->ChildCount() == 0;
  if (isAttached) {
    view->InitialiseInPosition();
    RestorePaint(view->layerTwo, accessoriesOnScreen[key], /*save=*/false);
  } else if (HasSavedPosition(key)) {
    view->DropAccessory(/*setVelocity=*/false);
    RestorePosition(*view->object, accessoryPositionOnScreen[key]);
    RestorePaint(view->layerTwo, accessoryPositionOnScreen[key]["color"], /*save=*/false);
  } else {
    view->RemoveAccessoryIsOnScreen();
  }
}

void PetScene::UpdateClickableBoxes() {
  if (!currentPet->data.isRobot) return;
  PetView& robot = *currentPet;
  robot.UpdateCurrentPartsOnRobot();

  const bool hasBody = robot.Has("Body");
  const bool hasArms = robot.HasBoth("Arm");
  const bool hasLegs = robot.HasBoth("Leg");
  const struct {
    Ref<Box> box;
    bool available, wiggles;
  } boxes[] = {{bodyPartsBox, true, !hasBody},
               {armsBox, hasBody, !hasArms},
               {legsBox, hasBody, !hasLegs},
               {handsBox, hasArms, hasBody && !robot.HasBoth("Hand")},
               {feetBox, hasLegs, hasBody && !robot.HasBoth("Foot")},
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
  Ref<SprayPaint> paint;
  if (stored.IsString()) paint = FindPaint(-1, stored.As<std::string>());
  else if (stored.GetKind() == Json::Kind::Integer) paint = FindPaint(stored.As(0), "");
  if (paint) PaintLayer(layer, *paint, save);
}

void PetScene::SprayPaintOnClick(const SprayPaint& paint) {
  if (currentPet->selectedPartImage) audioManager->PlayRandom(audioManager->spray);
  ChangeColor(paint.index, "", /*saveJsonProperty=*/true);
}

// Returns null and logs a warning if there is no such paint.
Ref<SprayPaint> PetScene::FindPaint(int index, const std::string& colorName) const {
  const bool hasIndex = index != -1;
  for (const Ref<SprayPaint>& can : sprayPaints) {
    const bool isMatch = hasIndex ? can->index == index : can->colorJsonPropertyName == colorName;
    if (isMatch) return can;
  }
  Log::Warning("There is no paint {}", hasIndex ? std::to_string(index) : colorName);
  return {};
}

void PetScene::ChangeColor(int index, const std::string& colorName, bool saveJsonProperty) {
  const Ref<Image> layer = currentPet->selectedPartImage;
  if (!layer) return;
  const Ref<SprayPaint> paint = FindPaint(index, colorName);
  if (paint) PaintLayer(layer, *paint, saveJsonProperty);
}

void PetScene::PaintLayer(const Ref<Image>& layer, const SprayPaint& paint, bool save) {
  layer->SetColor(paint.Colour());
  if (!save) return;

  const Ref<PetAccessoryView> part = layer->object->Parent()->Get<PetAccessoryView>();
  const bool isHead = !part;
  if (isHead) CurrentStateManager::SetJsonProperty("robotHeadColour", paint.index, "maths");
  else if (part->inPosition) part->AddAccessoryIsOnScreen();  // the paint of loose parts is saved with their position
}

std::optional<int> PetScene::PaintIndexOf(const PetAccessoryView& view) const {
  if (!view.data.isRobotPart) return {};
  for (const Ref<SprayPaint>& paint : sprayPaints)
    if (paint->Colour() == view.layerTwo->GetColor()) return paint->index;
  return {};
}
