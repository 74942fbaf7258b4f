// Moves an accessory to its anchor, into its list or onto the floor, and stores this in the child's document.
#include "core/helpers/SceneObjectExtensions.h"
#include "localisation/Terms.h"
#include "rewards/pets/room/PetScene.h"
#include "rewards/pets/things/PetAccessoryView.h"
#include "state/document/CurrentStateManager.h"

// Every move starts with this.
void PetAccessoryView::BeginMove(BodyKind kind, bool collides) {
  ++moves;
  Tweens::StopTweensOf(*object);
  if (inPosition) OnWornChanged(false);  // for example, the headphones fall silent
  inList = false;
  inPosition = false;

  rigidBody2D->body = kind;
  rigidBody2D->Halt();
  layerOnePolygonCollider->SetEnabled(collides);
  layerTwoPolygonCollider->SetEnabled(collides && data.isRobotPart);
  SetTouchable(true);
}

void PetAccessoryView::SetTouchable(bool on) { layerOne->catchesTouches = layerTwo->catchesTouches = on; }

Task<bool> PetAccessoryView::GlideTo(Vec2 place, float angle, float scale) {
  const int thisMove = moves;
  SetTouchable(false);
  object->SetParent(&*petScene->foreground);

  const Tween glide = DONaturalMove(*object, place);
  const Tween turn = Tweens::RotateTo(*object, angle, 0.2f);
  Tweens::ScaleTo(*object, scale, std::max(glide.Length(), 0.2f));
  co_await glide;
  co_await turn;
  co_return thisMove == moves;
}

void PetAccessoryView::MoveAccessoryIntoForeground() {
  BeginMove(BodyKind::Kinematic, /*collides=*/true);
  rigidBody2D->continuous = true;
  object->SetParent(&*petScene->foreground);
  object->SetAsLastSibling();
  petScene->audioManager->menuPop->Play();
}

void PetAccessoryView::DropAccessory(bool setVelocity) {
  BeginMove(BodyKind::Dynamic, /*collides=*/true);
  rigidBody2D->continuous = true;
  if (setVelocity) {
    const Vec2 fingerMovement = Pets::ClampLength(velocityTracker.Displacement(), maxSpeed);
    rigidBody2D->SetVelocity(velocityTracker.VelocityFor(fingerMovement));
  }
  object->SetParent(&*petScene->foreground);
  object->SetScale(1);
  RemoveAccessoryIsOnScreen();
  AddAccessoryIsDroppedOnScreen();
}

// --- The list

void PetAccessoryView::InitialiseInList() {
  BeginMove(BodyKind::Static, /*collides=*/false);
  inList = true;
  object->SetParent(&*positionInList);
  object->SetAsFirstSibling();
  object->SetLocalPosition({});
  object->SetRotation(0);
  object->SetScale(scrollViewScale);
  layerTwo->SetColor(Color().WithAlpha(layerTwo->Opacity()));
  paintIndex.reset();
}

Task<void> PetAccessoryView::MoveAccessoryIntoList(bool instant) {
  const bool isSelectedForPaint = petScene->currentPet->selectedPartImage == layerTwo;
  if (isSelectedForPaint) petScene->currentPet->selectedPartImage = {};
  RemoveAccessoryIsOnScreen();
  RemoveAccessoryIsDroppedOnScreen();

  if (!instant) {
    const bool hasArrived = co_await FlyToList();
    if (!hasArrived) co_return;
  }
  InitialiseInList();
  petScene->HideAnimations(*this);
  petScene->UpdateClickableBoxes();
}

Task<bool> PetAccessoryView::FlyToList() {
  const auto hold = petScene->interactable.Hold();
  BeginMove(BodyKind::Static, /*collides=*/false);

  // The list scrolls the slot into view at the same time, so fly to where the slot will be.
  SceneObject& content = *listScrollView->content;
  const float scrolledY = GetSnapToPositionToBringChildIntoView(*listScrollView, *positionInList).y;
  const Vec2 slotPosition = positionInList->Position() + Vec2(0, scrolledY - content.AnchoredPosition().y);
  listScrollView->Stop();
  Tweens::StopTweensOf(content);
  Tweens::MoveAnchoredYTo(content, scrolledY, 0.2f);

  const bool hasArrived = co_await GlideTo(slotPosition, 0, scrollViewScale);
  if (hasArrived) petScene->audioManager->menuClick->Play();
  co_return hasArrived;
}

void PetAccessoryView::Consume() {
  MoveAccessoryIntoList(/*instant=*/true);
  petScene->RemoveAccessory(*this);
}

// --- The anchor

// Returns the anchor's position. The wind-up key and the lever sit a little to the side of it on some of the robot's
// bodies.
Vec2 PetAccessoryView::PositionOnAnchor() const {
  struct Shift {
    const char *position, *body;
    float x;
  };
  static constexpr Shift shifts[] = {{"WindupKey", "BodyPart1", 5.5f}, {"WindupKey", "BodyPart2", -0.5f},
                                     {"WindupKey", "BodyPart3", 1.5f}, {"Lever", "BodyPart2", 6.2f},
                                     {"Lever", "BodyPart3", 4},        {"Lever", "BodyPart4", 7.4f}};
  const Vec2 position = positionInScene->Position();
  const auto body = petScene->currentPet->robotBodyPosition->GetInDirectChild<PetAccessoryView>();
  if (!body) return position;

  for (const Shift& shift : shifts)
    if (data.position == shift.position && body->data.name == shift.body) return position + Vec2(shift.x, 0);
  return position;
}

// Returns the position that the pet needs for this. A coach holds only one thing at a time, so both hands are the same.
static std::string PositionOnPet(const PetAccessory& thing, const Pet& pet) {
  const bool isCoach = KindOfPet(pet.name) == PetKind::Coach;
  return isCoach && thing.position == "Right" ? "Left" : thing.position;
}

void PetAccessoryView::SendOccupantToList() {
  if (data.isRobotPart) {
    const Ref<PetAccessoryView> otherPart = positionInScene->GetInDirectChild<PetAccessoryView>();
    if (otherPart) otherPart->MoveAccessoryIntoList(/*instant=*/false);
    return;
  }

  const Pet& pet = petScene->currentPet->data;
  const std::string position = PositionOnPet(data, pet);
  for (const Ref<PetAccessoryView>& other : petScene->accessoryViews) {
    const bool isInTheWay = other->inPosition && PositionOnPet(other->data, pet) == position;
    if (isInTheWay) other->MoveAccessoryIntoList(/*instant=*/false);
  }
  ForgetStoredRivals();
}

// A seasonal hat may still be stored as worn, even if it isn't shown now. Removes it, so that it doesn't reappear on
// top of this one later.
void PetAccessoryView::ForgetStoredRivals() {
  const Pet& pet = petScene->currentPet->data;
  const std::string position = PositionOnPet(data, pet);
  for (const PetAccessory& thing : petScene->AllAccessories())
    if (PositionOnPet(thing, pet) == position) petScene->accessoriesOnScreen.Remove(thing.jsonPropertyName);
  petScene->SaveAccessoriesOnScreen();
}

void PetAccessoryView::AttachToAnchor() {
  BeginMove(BodyKind::Static, /*collides=*/false);
  inPosition = true;
  object->SetParent(&*positionInScene);
  object->SetPosition(PositionOnAnchor());
  object->SetRotation(0);
  object->SetScale(1);
  petScene->UpdateClickableBoxes();
  AddAccessoryIsOnScreen();
}

void PetAccessoryView::InitialiseInPosition() {
  AttachToAnchor();
  // The robot's ball joints are only visible while it has a body.
  if (data.type == "Body") petScene->currentPet->FadeBallJoints(/*opacity=*/1, /*seconds=*/0);
  OnWornChanged(true);
}

Task<void> PetAccessoryView::MoveAccessoryIntoPosition() {
  const bool needsMissingTree = HangsOnTree() && data.name != "XmasTree" && !petScene->IsXmasTreeIsInScene();
  if (needsMissingTree) co_return DropAccessory(/*setVelocity=*/true);

  const auto hold = petScene->interactable.Hold();
  BeginMove(BodyKind::Static, /*collides=*/false);
  SendOccupantToList();
  if (data.type == "Body") petScene->currentPet->FadeBallJoints(/*opacity=*/1, /*seconds=*/0.5f);
  const bool staysThere = !data.isConsumable || data.hasPositionInScene;
  if (staysThere) AddAccessoryIsOnScreen();  // the child may leave before it has arrived

  const Ref<SceneObject> limbToOil = data.name == "Oil" ? NearestLimb() : Ref<SceneObject>();
  const Vec2 destination = limbToOil ? limbToOil->Position() : PositionOnAnchor();
  const bool hasArrived = co_await GlideTo(destination, positionInScene->Rotation(), 1);
  if (!hasArrived) co_return;
  if (staysThere) OnArrivedAtAnchor();
  else co_await UseUp(limbToOil);
}

// Food, drinks and oil are used up straight away.
Task<void> PetAccessoryView::UseUp(Ref<SceneObject> limbToOil) {
  SwallowAndAnswer();
  Consume();
  if (limbToOil) co_await OilLimb(limbToOil);
}

// Plays the sound of eating, drinking or oiling. A second later, the pet makes a sound, too. It's the robot's sound for
// all pets.
void PetAccessoryView::SwallowAndAnswer() {
  std::string answer;
  if (data.soundEffect == "robotDrinking") answer = "RobotAfterDrinking";
  if (data.soundEffect == "apple") answer = "RobotAfterEating";
  petScene->audioManager->Play(data.soundEffect);
  After(1, this, [this, answer] { petScene->audioManager->Play(answer); });
  petScene->currentPet->ShowExpression(PetView::Face::Laughing);
}

void PetAccessoryView::OnArrivedAtAnchor() {
  PetAudioManager& audio = *petScene->audioManager;
  AttachToAnchor();
  RemoveAccessoryIsDroppedOnScreen();
  if (data.isRobotPart) audio.PlayRandom(audio.partAttatching);
  else audio.menuClick->Play();
  OnWornChanged(true);

  if (data.name == "BubbleMixture") AskToFillBubbleMachine();
  if (data.name == "Candle") {
    petScene->SetAnimations(*this);
    SetTouchable(false);
  }
  UseChild();
  if (data.type == "Body") UpdateWornPositions();
}

// Lights the candle in this holder, or starts the mixture in this bubble machine.
void PetAccessoryView::UseChild() {
  const Ref<PetAccessoryView> child = Child();
  if (!child) return;
  child->object->SetActive(true);
  petScene->SetAnimations(*child);
  if (data.name == "BubbleMachine") petScene->audioManager->Play("BubbleMixture");
}

// Some items sit at other positions on the new body.
void PetAccessoryView::UpdateWornPositions() {
  for (const Ref<PetAccessoryView>& worn : petScene->accessoryViews)
    if (worn->inPosition) worn->object->SetPosition(worn->PositionOnAnchor());
}

void PetAccessoryView::AskToFillBubbleMachine() {
  layerOne->object->SetActive(false);
  const auto fill = [this] {
    petScene->audioManager->Play("BubbleMixture");
    petScene->SetAnimations(*this);
  };
  const auto putBack = [this] {
    layerOne->object->SetActive(true);
    MoveAccessoryIntoList(/*instant=*/false);
  };
  petScene->yesOrNoPopup->ShowPopup({.message = Terms::messageWouldYouLikeToFillBubbleMachine(),
                                     .yesButtonOnClick = {{this, fill}},
                                     .noButtonOnClick = {{this, putBack}}});
}

Ref<SceneObject> PetAccessoryView::NearestLimb() const {
  const PetView& pet = *petScene->currentPet;
  const auto distance = [this](const Ref<SceneObject>& limb) {
    return (limb->Position() - object->Position()).Length();
  };
  return std::ranges::min(
      {pet.robotLeftArmPosition, pet.robotRightArmPosition, pet.robotLeftLegPosition, pet.robotRightLegPosition}, {},
      distance);
}

// Spins the limb, together with its hand or foot.
Task<void> PetAccessoryView::OilLimb(Ref<SceneObject> limb) {
  const std::string side = limb->name.starts_with("Left") ? "Left" : "Right";
  const std::string handOrFoot = limb->name.ends_with("Arm") ? "Hand" : "Foot";
  const Ref<SceneObject> end = petScene->currentPet->PartAnchorOrBody(side + handOrFoot);
  const int originalIndex = end->SiblingIndex();

  end->SetParent(&*limb);
  petScene->audioManager->Play("Mechanics");
  co_await Tweens::RotateToWithoutWrapping(*limb, 1080, 1);

  end->SetParent(limb->Parent());
  end->SetSiblingIndex(originalIndex);
  petScene->audioManager->Stop("Mechanics");
}

// --- The child's document

void PetAccessoryView::AddAccessoryIsOnScreen() {
  const bool isAlreadyStored = petScene->accessoriesOnScreen.Has(data.jsonPropertyName);
  if (isAlreadyStored && !paintIndex) return;

  const Json value = paintIndex ? Json(*paintIndex) : Json(true);
  petScene->accessoriesOnScreen.Set(data.jsonPropertyName, value);
  petScene->SaveAccessoriesOnScreen();
}

void PetAccessoryView::RemoveAccessoryIsOnScreen() {
  if (!petScene->accessoriesOnScreen.Has(data.jsonPropertyName)) return;
  petScene->accessoriesOnScreen.Remove(data.jsonPropertyName);
  petScene->SaveAccessoriesOnScreen();
}

void PetAccessoryView::AddAccessoryIsDroppedOnScreen() {
  Json& places = petScene->accessoryPositionOnScreen;
  if (places.Has(data.jsonPropertyName)) return;
  places.Set(data.jsonPropertyName, petScene->PositionToJson(*object));
  StorePlaces();
}

void PetAccessoryView::RemoveAccessoryIsDroppedOnScreen() {
  Json& places = petScene->accessoryPositionOnScreen;
  if (!places.Has(data.jsonPropertyName)) return;
  places.Remove(data.jsonPropertyName);
  StorePlaces();
}

// This has its own key. The room reads "accessoryPositionOnScreen", and stores that itself, with the latest positions.
void PetAccessoryView::StorePlaces() {
  CurrentStateManager::SetJsonProperty("accessoryPosition", petScene->accessoryPositionOnScreen, productSection);
}
