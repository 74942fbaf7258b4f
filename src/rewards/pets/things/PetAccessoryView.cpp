#include "rewards/pets/things/PetAccessoryView.h"

#include "engine/animation/Emitter.h"
#include "engine/assets/Catalogue.h"
#include "engine/tweens/Tween.h"
#include "rewards/pets/room/PetScene.h"

COMPONENT(PetAccessoryView)

void PetAccessoryView::SetUp(Vec2 size) {
  const float room = listScrollView->object->Width() - (data.isRobotPart ? 0 : 30);
  scrollViewScale = std::min(room / size.x, 1.f);
  object->SetSize(size);
  // The price below the item has the same size for all items, even if the item itself is scaled down.
  positionInList->SetSize(size * scrollViewScale);
  priceLabel->object->SetScale(1.25f / scrollViewScale);

  layerOne->SetPicture(Assets::LoadPicture(data.artwork));
  layerTwo->object->SetActive(data.isRobotPart);
  if (data.isRobotPart) layerTwo->SetPicture(Assets::LoadPicture(data.layer2Artwork));
  placeholder->SetPicture(data.isRobotPart ? layerTwo->GetPicture() : layerOne->GetPicture());
  const std::string price = std::to_string(data.price);
  priceLabelText->SetText(price);
  priceLabel->SetPicture(Assets::LoadPicture("pets/price" + std::to_string(std::min<size_t>(price.size(), 3))));
  priceLabel->SetNaturalSize();

  if (data.gravityScale != 0) rigidBody2D->gravityScale = data.gravityScale;
  if (data.physicsMaterial == "bouncy") rigidBody2D->bounce = 0.75f;
  if (data.useCustomCentreOfMass && data.centerOfMass.size() == 2)
    rigidBody2D->centreOfMass = Vec2(data.centerOfMass[0], data.centerOfMass[1]);
  rigidBody2D->onContactStart.Add(this, [this](const Contact&) { OnContactStart(); });
  rigidBody2D->onContactStay.Add(this, [this](const Contact& contact) { KeepBelowCeiling(contact); });
  rigidBody2D->onContactEnd.Add(this, [this](const Contact&) { RecentreIfOffScreen(); });
}

void PetAccessoryView::SetLocked(bool locked) {
  SetEnabled(!locked);  // so that dragging a locked item scrolls the list
  lockedOverlay->SetActive(locked);
  const float opacity = !locked ? 1 : petScene->LockedByTablesLevel(*this) ? 0 : 0.5f;
  layerOne->SetColor(Color().WithAlpha(opacity));
  layerTwo->SetColor(Color().WithAlpha(opacity));
}

void PetAccessoryView::LockPressed() {
  petScene->audioManager->menuClick->Play();
  petScene->OpenUnlockAccessoryPopup(data.price, data.name, this, {});
}

// Checks the scene instead of the document, because items that the document stores as on screen stay in the list until
// the robot is complete.
bool PetAccessoryView::IsAnchorOccupied(const std::string& name) const {
  const Ref<SceneObject> anchor = petScene->SceneAnchor(name);
  return anchor && anchor->ChildCount() > 0;
}

Ref<PetAccessoryView> PetAccessoryView::Child() const {
  if (data.child.empty()) return {};
  const Ref<SceneObject> anchor = petScene->SceneAnchor(data.child);
  return anchor ? anchor->GetInSubtree<PetAccessoryView>(true) : Ref<PetAccessoryView>();
}

void PetAccessoryView::OnPointerDown(const PointerEvent& event) { dragOffset = object->Position() - event.position; }

void PetAccessoryView::OnPointerUp(const PointerEvent&) {
  if (petScene->Interactable() && data.isRobotPart && !inList) petScene->currentPet->Select(layerTwo);
}

void PetAccessoryView::OnBeginDrag(const PointerEvent& event) {
  if (!petScene->Interactable()) return event.CancelDrag();
  // If other items hang on this one, only lift it once it's too far away to snap back, so that they don't fall off when
  // a finger slides a little during a tap.
  const bool carriesOthers = data.isRobotPart || data.jsonPropertyName == "xmasTree" || Child();
  if (!inPosition || !carriesOthers) PickUp(event);
}

void PetAccessoryView::PickUp(const PointerEvent& event) {
  const bool wasInPosition = inPosition;
  petScene->ShowListContaining(*this);
  MoveAccessoryIntoForeground();
  Tweens::ScaleTo(*object, 1, 0.3f);
  velocityTracker.Begin(object->Position());

  if (wasInPosition && data.isRobotPart) ShouldPartDetach();
  if (wasInPosition && data.jsonPropertyName == "xmasTree") DropTreeAccessories();
  if (Ref<PetAccessoryView> child = Child(); child && data.name == "CandleHolder") child->MoveAccessoryIntoList(false);
  else if (child) {
    child->object->SetActive(false);
    petScene->audioManager->Stop("BubbleMixture");
  }
  petScene->UpdateClickableBoxes();
  if (data.jsonPropertyName.contains("xmasPresent") && SpinOrFlyOff()) return event.CancelDrag();
  dragStarted = true;
  hasLeftList = false;
  petScene->UpdateAnchorHint(this);
}

// When a part is removed, the parts that hang on it drop, and so does everything that the robot wears. But the arms
// stay on if the body is removed.
void PetAccessoryView::ShouldPartDetach() {
  static const std::map<std::string, std::vector<std::string>> hanging = {
      {"Body", {"LeftLeg", "RightLeg", "LeftFoot", "RightFoot"}},
      {"LeftArm", {"LeftHand"}},
      {"RightArm", {"RightHand"}},
      {"LeftLeg", {"LeftFoot"}},
      {"RightLeg", {"RightFoot"}}};
  PetView& pet = *petScene->currentPet;
  if (data.type == "Body") pet.FadeBallJoints(0, 0.5f);
  if (hanging.contains(data.type))
    for (const std::string& type : hanging.at(data.type))
      if (auto part = pet.PartAnchorOrBody(type)->GetInDirectChild<PetAccessoryView>()) part->DropAccessory(false);
  for (const Ref<PetAccessoryView>& worn : petScene->accessoryViews)
    if (worn->inPosition && !worn->data.hasPositionInScene) worn->DropAccessory(false);
}

void PetAccessoryView::DropTreeAccessories() {
  for (const Ref<PetAccessoryView>& other : petScene->accessoryViews)
    if (other->inPosition && other->HangsOnTree()) other->DropAccessory(false);
}

bool PetAccessoryView::SpinOrFlyOff() {
  if (numberOfSpins < 4 || Clock::Now() - timeOfLastSpin >= 0.5) {
    Tweens::Stop(object->Id());
    Tweens::RotateToWithoutWrapping(*object, 1080, 1).Id(object->Id());
    ++numberOfSpins;
    timeOfLastSpin = Clock::Now();
    return false;
  }
  numberOfSpins = 0;
  DropAccessory(false);
  rigidBody2D->massFromArea = false;
  rigidBody2D->mass = 1;
  rigidBody2D->gravityScale = 50;
  rigidBody2D->AddImpulse({-200, 200});
  return true;
}

void PetAccessoryView::OnDrag(const PointerEvent& event) {
  if (!dragStarted && Distance(event.position, event.pressPosition) >= snapDistance) PickUp(event);
  if (!dragStarted) return;
  object->SetPosition(event.position + dragOffset);
  velocityTracker.Step(object->Position());
  hasLeftList |= std::abs(object->Position().x - positionInList->Position().x) >= snapDistance;
  if (IsCleaner() && hasLeftList) PlayCleaningEffect();
}

void PetAccessoryView::PlayCleaningEffect() {
  if (auto sound = petScene->audioManager->Accessory(data.soundEffect); sound && !sound->IsPlaying()) sound->Play();
  const Ref<Emitter> effect = petScene->Animation(data.animation);
  if (!effect) return;
  effect->object->SetPosition(object->Position());
  effect->object->SetActive(true);
  if (!effect->IsEmitting()) effect->Play();
}

void PetAccessoryView::OnEndDrag(const PointerEvent&) {
  if (!std::exchange(dragStarted, false)) return;
  petScene->UpdateAnchorHint({});
  if (!hasLeftList) return Release();  // don't use the item up, because the child may have wanted to scroll
  if (data.animation == "Confetti") {
    petScene->audioManager->Play(data.name == "ChristmasCracker" ? "PartyHorn" : data.soundEffect);
    petScene->TemporaryAnimation(*this, 4);
    return Consume();
  }
  if (IsCleaner()) {
    if (Ref<Emitter> effect = petScene->Animation(data.animation)) effect->Stop();
    petScene->audioManager->Stop(data.soundEffect);
    return Consume();
  }
  Release();
}

void PetAccessoryView::Release() {
  PetScene& scene = *petScene;
  const bool listIsThere = data.isRobotPart || listScrollView->object->IsActive();
  if (listIsThere && std::abs(object->Position().x - positionInList->Position().x) < snapDistance)
    return void(MoveAccessoryIntoList(false));

  const bool offScreen = scene.IsOffScreen(object->LocalPosition());
  if (offScreen) {
    object->SetLocalPosition({});
  } else if (positionInScene && scene.currentPet->data.isRobot && !scene.IsPartsParentAttached(data.type)) {
    scene.audioManager->menuClick->Play();
    return void(MoveAccessoryIntoList(false));
  }
  PlayPlacingSound();
  const bool atAnchor =
      !offScreen && positionInScene && (object->Position() - positionInScene->Position()).Length() < snapDistance;
  if (atAnchor && (data.parent.empty() || IsAnchorOccupied(data.parent))) MoveAccessoryIntoPosition();
  else if (data.parent.empty()) DropAccessory(!offScreen);
  else MoveAccessoryIntoList(false);
}

void PetAccessoryView::PlayPlacingSound() {
  if (!data.isConsumable) petScene->audioManager->Play(data.soundEffect);
}

void PetAccessoryView::OnContactStart() {
  PetAudioManager& audio = *petScene->audioManager;
  if (data.isRobotPart) {
    if (!CurrentAccessoryAudio || !CurrentAccessoryAudio->IsPlaying())
      CurrentAccessoryAudio = audio.PlayRandom(audio.dropPart);
    return;
  }
  const Ref<AudioSource> sound = audio.Accessory(data.collisionSound);
  if (!sound || Clock::Now() - timeOfLastCollision < 0.15) return;
  timeOfLastCollision = Clock::Now();
  const Vec2 velocity = rigidBody2D->Velocity();
  const float speed = velocity.y > 50 ? velocity.y : velocity.x;
  if (speed <= 50) return;
  sound->SetVolume(std::min(1.f, speed / 150));
  sound->Play();
}

void PetAccessoryView::KeepBelowCeiling(const Contact& contact) {
  const Ref<Collider> walls = petScene->screenBoundsEdgeCollider;
  if (dragStarted || contact.other != walls->object) return;
  const float above = layerOnePolygonCollider->Bounds().Top() - walls->Bounds().Top();
  if (above <= 2) return;  // a balloon may touch the ceiling
  object->SetPosition(object->Position() - Vec2(0, above));
  rigidBody2D->Halt();
}

void PetAccessoryView::RecentreIfOffScreen() {
  if (rigidBody2D->body != BodyKind::Dynamic || !petScene->IsOffScreen(object->LocalPosition())) return;
  rigidBody2D->Halt();
  object->SetLocalPosition({});
}
