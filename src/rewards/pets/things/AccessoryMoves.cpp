// Moves an accessory to its anchor, into its list or onto the floor, and stores this in the child's document.
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"
#include "rewards/pets/room/PetScene.h"
#include "rewards/pets/things/PetAccessoryView.h"
#include "state/document/CurrentStateManager.h"

// Every move starts with this.
void PetAccessoryView::BeginMove(BodyKind kind, bool collides) {
  ++moves;
  Tweens::StopTweensOf(*object);
  if (inPosition) OnWornChanged(false);
  inList = inPosition = false;
  rigidBody2D->body = kind;
  rigidBody2D->Halt();
  layerOnePolygonCollider->SetEnabled(collides);
  layerTwoPolygonCollider->SetEnabled(collides && data.isRobotPart);
  SetTouchable(true);
}

void PetAccessoryView::SetTouchable(bool on) { layerOne->catchesTouches = layerTwo->catchesTouches = on; }

Task<bool> PetAccessoryView::GlideTo(Vec2 place, float angle, float scale) {
  const int move = moves;
  SetTouchable(false);
  object->SetParent(&*petScene->foreground);
  const Tween way = DONaturalMove(*object, place);
  const Tween turn = Tweens::RotateTo(*object, angle, 0.2f);
  Tweens::ScaleTo(*object, scale, std::max(way.Length(), 0.2f));
  co_await way;
  co_await turn;
  co_return move == moves;
}

void PetAccessoryView::MoveAccessoryIntoForeground() {
  BeginMove(BodyKind::Kinematic, true);
  Pets::MakeKinematic(*rigidBody2D);
  object->SetParent(&*petScene->foreground);
  object->SetAsLastSibling();
  petScene->audioManager->menuPop->Play();
}

void PetAccessoryView::DropAccessory(bool setVelocity) {
  BeginMove(BodyKind::Dynamic, true);
  rigidBody2D->continuous = true;
  if (setVelocity)
    rigidBody2D->SetVelocity(velocityTracker.VelocityFor(Pets::ClampLength(velocityTracker.Displacement(), maxSpeed)));
  object->SetParent(&*petScene->foreground);
  object->SetScale(1);
  RemoveAccessoryIsOnScreen();
  AddAccessoryIsDroppedOnScreen();
}

// --- The list

void PetAccessoryView::InitialiseInList() {
  BeginMove(BodyKind::Static, false);
  inList = true;
  object->SetParent(&*positionInList);
  object->SetAsFirstSibling();
  object->SetLocalPosition({});
  object->SetRotation(0);
  object->SetScale(scrollViewScale);
  layerTwo->SetColor(Color().WithAlpha(layerTwo->Opacity()));
}

Task<void> PetAccessoryView::MoveAccessoryIntoList(bool instant) {
  if (petScene->currentPet->selectedPartImage == layerTwo) petScene->currentPet->selectedPartImage = {};
  RemoveAccessoryIsOnScreen();
  RemoveAccessoryIsDroppedOnScreen();
  if (!instant) {
    const PetScene::Hold hold = petScene->BlockInteraction();
    BeginMove(BodyKind::Static, false);
    // The list scrolls the slot into view at the same time, so fly to where the slot will be.
    SceneObject& content = *listScrollView->content;
    const float y = GetSnapToPositionToBringChildIntoView(*listScrollView, *positionInList).y;
    const Vec2 slot = positionInList->Position() + Vec2(0, y - content.AnchoredPosition().y);
    listScrollView->Stop();
    Tweens::StopTweensOf(content);
    Tweens::MoveAnchoredYTo(content, y, 0.2f);
    if (!co_await GlideTo(slot, 0, scrollViewScale)) co_return;
    petScene->audioManager->menuClick->Play();
  }
  InitialiseInList();
  petScene->HideAnimations(*this);
  petScene->UpdateClickableBoxes();
}

void PetAccessoryView::Consume() {
  MoveAccessoryIntoList(true);
  petScene->RemoveAccessory(*this);
}

// --- The anchor

Vec2 PetAccessoryView::PositionOnAnchor() const {
  static const std::map<std::string, std::map<std::string, float>> shiftByBody = {
      {"WindupKey", {{"BodyPart1", 5.5f}, {"BodyPart2", -0.5f}, {"BodyPart3", 1.5f}}},
      {"Lever", {{"BodyPart2", 6.2f}, {"BodyPart3", 4.f}, {"BodyPart4", 7.4f}}}};
  const Vec2 place = positionInScene->Position();
  const auto body = petScene->currentPet->robotBodyPosition->GetInDirectChild<PetAccessoryView>();
  const auto shifts = shiftByBody.find(data.position);
  if (!body || shifts == shiftByBody.end() || !shifts->second.contains(body->data.name)) return place;
  return place + Vec2(shifts->second.at(body->data.name), 0);
}

void PetAccessoryView::SendOccupantToList() {
  if (data.isRobotPart) {
    if (auto other = positionInScene->GetInDirectChild<PetAccessoryView>()) other->MoveAccessoryIntoList(false);
    return;
  }
  // A coach holds only one thing at a time.
  const auto place = [isCoach = petScene->currentPet->data.name.contains("Coach")](const PetAccessory& thing) {
    return isCoach && thing.position == "Right" ? "Left" : thing.position;
  };
  for (const Ref<PetAccessoryView>& other : petScene->accessoryViews)
    if (other->inPosition && place(other->data) == place(data)) other->MoveAccessoryIntoList(false);
  // A seasonal hat may still be stored as worn, even if it isn't shown now. Remove it, so that it doesn't reappear on
  // top of this one later.
  for (const PetAccessory& thing : petScene->AllAccessories())
    if (place(thing) == place(data)) petScene->accessoriesOnScreen.Remove(thing.jsonPropertyName);
  petScene->SaveAccessoriesOnScreen();
}

void PetAccessoryView::AttachToAnchor() {
  BeginMove(BodyKind::Static, false);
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
  if (data.type == "Body") petScene->currentPet->FadeBallJoints(1, 0);
  OnWornChanged(true);
}

Task<void> PetAccessoryView::MoveAccessoryIntoPosition() {
  if (HangsOnTree() && data.name != "XmasTree" && !petScene->IsXmasTreeIsInScene()) co_return DropAccessory(true);
  const PetScene::Hold hold = petScene->BlockInteraction();
  BeginMove(BodyKind::Static, false);
  SendOccupantToList();
  if (data.type == "Body") petScene->currentPet->FadeBallJoints(1, 0.5f);
  const bool stays = !data.isConsumable || data.hasPositionInScene;
  if (stays) AddAccessoryIsOnScreen();  // the child may leave before it has arrived
  const Ref<SceneObject> limb = data.name == "Oil" ? NearestLimb() : Ref<SceneObject>();
  if (!co_await GlideTo(limb ? limb->Position() : PositionOnAnchor(), positionInScene->Rotation(), 1)) co_return;
  if (stays) co_return OnArrivedAtAnchor();

  petScene->audioManager->Play(data.soundEffect);
  const std::string answer = data.soundEffect == "robotDrinking" ? "RobotAfterDrinking"
                             : data.soundEffect == "apple"       ? "RobotAfterEating"
                                                                 : "";
  After(1, this, [this, answer] { petScene->audioManager->Play(answer); });
  petScene->currentPet->ShowExpression(1);
  Consume();
  if (limb) co_await OilLimb(limb);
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
  if (Ref<PetAccessoryView> child = Child()) {
    child->object->SetActive(true);
    petScene->SetAnimations(*child);
    if (data.name == "BubbleMachine") audio.Play("BubbleMixture");
  }
  if (data.type != "Body") return;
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
    MoveAccessoryIntoList(false);
  };
  petScene->yesOrNoPopup->ShowPopup({.message = Terms::messageWouldYouLikeToFillBubbleMachine(),
                                     .yesButtonOnClick = {{this, fill}},
                                     .noButtonOnClick = {{this, putBack}}});
}

Ref<SceneObject> PetAccessoryView::NearestLimb() const {
  const auto distance = [this](const Ref<SceneObject>& limb) {
    return (limb->Position() - object->Position()).Length();
  };
  const PetView& pet = *petScene->currentPet;
  return std::ranges::min(
      {pet.robotLeftArmPosition, pet.robotRightArmPosition, pet.robotLeftLegPosition, pet.robotRightLegPosition}, {},
      distance);
}

// Spins the limb, together with its hand or foot.
Task<void> PetAccessoryView::OilLimb(Ref<SceneObject> limb) {
  const std::string side = limb->name.starts_with("Left") ? "Left" : "Right";
  const Ref<SceneObject> end =
      petScene->currentPet->PartAnchorOrBody(side + (limb->name.ends_with("Arm") ? "Hand" : "Foot"));
  const int order = end->SiblingIndex();
  end->SetParent(&*limb);
  petScene->audioManager->Play("Mechanics");
  co_await Tweens::RotateToWithoutWrapping(*limb, 1080, 1);
  end->SetParent(limb->Parent());
  end->SetSiblingIndex(order);
  petScene->audioManager->Stop("Mechanics");
}

// --- The child's document

void PetAccessoryView::AddAccessoryIsOnScreen() {
  const std::optional<int> paint = petScene->PaintIndexOf(*this);
  if (!paint && petScene->accessoriesOnScreen.Has(data.jsonPropertyName)) return;
  petScene->accessoriesOnScreen.Set(data.jsonPropertyName, paint ? Json(*paint) : Json(true));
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
  CurrentStateManager::SetJsonProperty("accessoryPosition", places, "versioned");
}

void PetAccessoryView::RemoveAccessoryIsDroppedOnScreen() {
  Json& places = petScene->accessoryPositionOnScreen;
  if (!places.Has(data.jsonPropertyName)) return;
  places.Remove(data.jsonPropertyName);
  CurrentStateManager::SetJsonProperty("accessoryPosition", places, "versioned");
}
