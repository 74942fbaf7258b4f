// The robot's boxes, which become available one after the other as it's built, and its paint.
#include <algorithm>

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
  for (const Ref<SprayPaint>& paint : sprayPaints)
    paint->SetLocked(!accessoriesPurchased.Has(paint->data.jsonPropertyName));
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

void PetScene::RestorePaint(const Ref<Image>& layer, const Json& stored, bool save) {
  const bool isPainted = stored.IsString() || stored.GetKind() == Json::Kind::Integer;  // and not `true`, or missing
  if (!isPainted) return;

  // Older documents store the name of a colour, newer ones its index.
  const auto isStoredPaint = [&](const Ref<SprayPaint>& can) {
    return stored == Json(can->data.index) || stored == Json(can->data.colorJsonPropertyName);
  };
  const auto can = std::ranges::find_if(sprayPaints, isStoredPaint);
  if (can == sprayPaints.end()) Log::Warning("There is no paint {}", stored.Write());
  else ChangeColor(layer, **can, save);
}

void PetScene::SprayPaintOnClick(const SprayPaint& paint) {
  const Ref<Image> selectedLayer = currentPet->selectedPartImage;
  if (!selectedLayer) return;
  audioManager->PlayRandom(audioManager->spray);
  ChangeColor(selectedLayer, paint, /*saveJsonProperty=*/true);
}

void PetScene::ChangeColor(const Ref<Image>& layer, const SprayPaint& paint, bool saveJsonProperty) {
  layer->SetColor(paint.Colour());
  const Ref<PetAccessoryView> part = layer->object->Parent()->Get<PetAccessoryView>();
  const bool isHead = !part;
  if (!isHead) part->paintIndex = paint.data.index;
  if (!saveJsonProperty) return;

  if (isHead) CurrentStateManager::SetJsonProperty("robotHeadColour", paint.data.index, "maths");
  else if (part->inPosition) part->AddAccessoryIsOnScreen();  // the paint of loose parts is saved with their position
}
