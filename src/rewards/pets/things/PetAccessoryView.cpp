#include "rewards/pets/things/PetAccessoryView.h"

#include "engine/animation/Emitter.h"
#include "engine/assets/Catalogue.h"
#include "engine/tweens/Tween.h"
#include "rewards/pets/room/PetScene.h"

COMPONENT(PetAccessoryView)

void PetAccessoryView::SetUp(Vec2 size) {
  const float margin = data.isRobotPart ? 0 : 30;
  const float availableWidth = listScrollView->object->Width() - margin;
  scrollViewScale = std::min(availableWidth / size.x, 1.f);
  object->SetSize(size);
  positionInList->SetSize(size * scrollViewScale);

  layerOne->SetPicture(Assets::LoadPicture(data.artwork));
  layerTwo->object->SetActive(data.isRobotPart);
  if (data.isRobotPart) layerTwo->SetPicture(Assets::LoadPicture(data.layer2Artwork));
  placeholder->SetPicture(data.isRobotPart ? layerTwo->GetPicture() : layerOne->GetPicture());
  SetUpPriceLabel();
  SetUpPhysics();
}

void PetAccessoryView::SetUpPriceLabel() {
  const std::string price = std::to_string(data.price);
  const size_t digits = std::min<size_t>(price.size(), 3);  // there is a label for up to three digits
  priceLabelText->SetText(price);
  priceLabel->SetPicture(Assets::LoadPicture("pets/price" + std::to_string(digits)));
  priceLabel->SetNaturalSize();
  // The price below the item has the same size for all items, even if the item itself is scaled down.
  priceLabel->object->SetScale(1.25f / scrollViewScale);
}

void PetAccessoryView::SetUpPhysics() {
  if (data.gravityScale != 0) rigidBody2D->gravityScale = data.gravityScale;
  if (data.physicsMaterial == "bouncy") rigidBody2D->bounce = 0.75f;
  if (data.useCustomCentreOfMass && data.centerOfMass.size() == 2)
    rigidBody2D->centreOfMass = Vec2(data.centerOfMass[0], data.centerOfMass[1]);
  rigidBody2D->onContactStart.Add(this, [this](const Contact&) { OnContactStart(); });
  rigidBody2D->onContactStay.Add(this, [this](const Contact& contact) { KeepBelowCeiling(contact); });
  rigidBody2D->onContactEnd.Add(this, [this](const Contact&) { petScene->RecentreIfOffScreen(*rigidBody2D); });
}

void PetAccessoryView::SetLocked(bool locked) {
  SetEnabled(!locked);  // so that dragging a locked item scrolls the list
  lockedOverlay->SetActive(locked);

  float opacity = locked ? 0.5f : 1;
  if (locked && petScene->LockedByTablesLevel(*this)) opacity = 0;  // only shows the slot's silhouette
  layerOne->SetColor(Color().WithAlpha(opacity));
  layerTwo->SetColor(Color().WithAlpha(opacity));
}

void PetAccessoryView::LockPressed() {
  petScene->audioManager->menuClick->Play();
  petScene->OpenUnlockAccessoryPopup(this);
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
  return anchor ? anchor->GetInSubtree<PetAccessoryView>(/*includeInactive=*/true) : Ref<PetAccessoryView>();
}

void PetAccessoryView::OnPointerDown(const PointerEvent& event) { dragOffset = object->Position() - event.position; }

void PetAccessoryView::OnPointerUp(const PointerEvent&) {
  const bool canBePainted = data.isRobotPart && !inList;
  if (petScene->interactable && canBePainted) petScene->currentPet->Select(layerTwo);
}

void PetAccessoryView::OnBeginDrag(const PointerEvent& event) {
  if (!petScene->interactable) return event.CancelDrag();

  // If other items hang on this one, only lift it once it's too far away to snap back, so that they don't fall off when
  // a finger slides a little during a tap.
  const bool carriesOthers = data.isRobotPart || data.jsonPropertyName == "xmasTree" || Child();
  const bool liftsLater = inPosition && carriesOthers;
  if (!liftsLater) PickUp(event);
}

void PetAccessoryView::PickUp(const PointerEvent& event) {
  const bool wasInPosition = inPosition;
  petScene->ShowListContaining(*this);
  MoveAccessoryIntoForeground();
  Tweens::ScaleTo(*object, 1, 0.3f);
  velocityTracker.Begin(object->Position());
  DetachOthers(wasInPosition);
  petScene->UpdateClickableBoxes();

  const bool isPresent = data.jsonPropertyName.contains("xmasPresent");
  const bool hasFlownOff = isPresent && SpinOrFlyOff();  // presents spin whenever they're picked up
  if (hasFlownOff) return event.CancelDrag();
  dragStarted = true;
  hasLeftList = false;
  petScene->UpdateAnchorHint(this);
}

// Drops what hung on this item, and takes the candle out of its holder.
void PetAccessoryView::DetachOthers(bool wasInPosition) {
  if (wasInPosition && data.isRobotPart) ShouldPartDetach();
  if (wasInPosition && data.jsonPropertyName == "xmasTree") DropTreeAccessories();

  const Ref<PetAccessoryView> child = Child();
  const bool isCandleHolder = data.name == "CandleHolder";
  if (child && isCandleHolder) {
    child->MoveAccessoryIntoList(/*instant=*/false);
  } else if (child) {  // the mixture in a bubble machine stays there
    child->object->SetActive(false);
    petScene->audioManager->Stop("BubbleMixture");
  }
}

// When a part is removed, the parts that hang on it drop, and so does everything that the robot wears. But the arms
// stay on if the body is removed.
void PetAccessoryView::ShouldPartDetach() {
  static const std::map<std::string, std::vector<std::string>> hangingTypes = {
      {"Body", {"LeftLeg", "RightLeg", "LeftFoot", "RightFoot"}},
      {"LeftArm", {"LeftHand"}},
      {"RightArm", {"RightHand"}},
      {"LeftLeg", {"LeftFoot"}},
      {"RightLeg", {"RightFoot"}}};
  PetView& pet = *petScene->currentPet;
  if (data.type == "Body") pet.FadeBallJoints(/*opacity=*/0, /*seconds=*/0.5f);

  if (hangingTypes.contains(data.type)) {
    for (const std::string& type : hangingTypes.at(data.type)) {
      const Ref<PetAccessoryView> part = pet.PartAnchorOrBody(type)->GetInDirectChild<PetAccessoryView>();
      if (part) part->DropAccessory(/*setVelocity=*/false);
    }
  }
  for (const Ref<PetAccessoryView>& other : petScene->accessoryViews) {
    const bool isWorn = other->inPosition && !other->data.hasPositionInScene;
    if (isWorn) other->DropAccessory(/*setVelocity=*/false);
  }
}

void PetAccessoryView::DropTreeAccessories() {
  for (const Ref<PetAccessoryView>& other : petScene->accessoryViews)
    if (other->inPosition && other->HangsOnTree()) other->DropAccessory(/*setVelocity=*/false);
}

bool PetAccessoryView::SpinOrFlyOff() {
  const bool isSpunTooFast = numberOfSpins >= 4 && Clock::Now() - timeOfLastSpin < 0.5;
  if (isSpunTooFast) FlyOff();
  else Spin();
  return isSpunTooFast;
}

void PetAccessoryView::Spin() {
  Tweens::Stop(object->Id());
  Tweens::RotateToWithoutWrapping(*object, 1080, 1).Id(object->Id());
  ++numberOfSpins;
  timeOfLastSpin = Clock::Now();
}

void PetAccessoryView::FlyOff() {
  numberOfSpins = 0;
  DropAccessory(/*setVelocity=*/false);
  rigidBody2D->massFromArea = false;
  rigidBody2D->mass = 1;
  rigidBody2D->gravityScale = 50;  // half the usual gravity, until the next visit
  rigidBody2D->AddImpulse({-200, 200});
}

void PetAccessoryView::OnDrag(const PointerEvent& event) {
  const bool isTooFarToSnapBack = Distance(event.position, event.pressPosition) >= snapDistance;
  if (!dragStarted && isTooFarToSnapBack) PickUp(event);
  if (!dragStarted) return;

  object->SetPosition(event.position + dragOffset);
  velocityTracker.Step(object->Position());
  hasLeftList |= std::abs(object->Position().x - positionInList->Position().x) >= snapDistance;
  if (IsCleaner() && hasLeftList) PlayCleaningEffect();
}

void PetAccessoryView::PlayCleaningEffect() {
  const Ref<AudioSource> sound = petScene->audioManager->Accessory(data.soundEffect);
  if (sound && !sound->IsPlaying()) sound->Play();

  const Ref<Emitter> effect = petScene->Animation(data.animation);
  if (!effect) return;
  effect->object->SetPosition(object->Position());
  effect->object->SetActive(true);
  if (!effect->IsEmitting()) effect->Play();
}

void PetAccessoryView::OnEndDrag(const PointerEvent& event) {
  if (!dragStarted) return;
  dragStarted = false;
  petScene->UpdateAnchorHint({});

  // The device has ended the drag, for example because the touch was a palm. Don't use the item up, because the child
  // would have to buy it again.
  if (event.isCancelled && data.isConsumable) return PutBackUnused();
  if (!hasLeftList) return Release();  // don't use the item up, because the child may have wanted to scroll

  const bool isPartyPopper = data.animation == "Confetti";
  if (isPartyPopper) PopPartyPopper();
  else if (IsCleaner()) FinishCleaning();
  else Release();
}

void PetAccessoryView::PopPartyPopper() {
  petScene->audioManager->Play(data.soundEffect);
  petScene->TemporaryAnimation(*this, 4);
  Consume();
}

void PetAccessoryView::FinishCleaning() {
  StopCleaningEffect();
  Consume();
}

void PetAccessoryView::StopCleaningEffect() {
  const Ref<Emitter> effect = petScene->Animation(data.animation);
  if (effect) effect->Stop();
  petScene->audioManager->Stop(data.soundEffect);
}

void PetAccessoryView::PutBackUnused() {
  if (IsCleaner()) StopCleaningEffect();
  MoveAccessoryIntoList(/*instant=*/false);
}

bool PetAccessoryView::IsAtList() const {
  const bool isListShown = data.isRobotPart || listScrollView->object->IsActive();
  return isListShown && std::abs(object->Position().x - positionInList->Position().x) < snapDistance;
}

bool PetAccessoryView::IsAtAnchor() const {
  return positionInScene && Distance(object->Position(), positionInScene->Position()) < snapDistance;
}

void PetAccessoryView::Release() {
  if (IsAtList()) {
    MoveAccessoryIntoList(/*instant=*/false);
    return;
  }

  const bool isOffScreen = petScene->IsOffScreen(object->LocalPosition());
  if (isOffScreen) {
    object->SetLocalPosition({});
    PlayPlacingSound();
    return DropOrPutAway(/*setVelocity=*/false);
  }

  // A robot can't wear this yet if the part that carries it is missing.
  const bool lacksOtherPart =
      positionInScene && petScene->currentPet->data.isRobot && !petScene->IsPartsParentAttached(data.type);
  if (lacksOtherPart) {
    petScene->audioManager->menuClick->Play();
    MoveAccessoryIntoList(/*instant=*/false);
    return;
  }

  PlayPlacingSound();
  const bool lacksHolder = !data.parent.empty() && !IsAnchorOccupied(data.parent);
  if (IsAtAnchor() && !lacksHolder) MoveAccessoryIntoPosition();
  else DropOrPutAway(/*setVelocity=*/true);
}

// An item that needs a holder, such as a candle, can't lie around.
void PetAccessoryView::DropOrPutAway(bool setVelocity) {
  const bool needsHolder = !data.parent.empty();
  if (needsHolder) MoveAccessoryIntoList(/*instant=*/false);
  else DropAccessory(setVelocity);
}

void PetAccessoryView::PlayPlacingSound() {
  if (!data.isConsumable) petScene->audioManager->Play(data.soundEffect);
}

void PetAccessoryView::OnContactStart() {
  if (data.isRobotPart) PlayPartSound();
  else PlayCollisionSound();
}

void PetAccessoryView::PlayPartSound() {
  PetAudioManager& audio = *petScene->audioManager;
  const bool isStillPlaying = CurrentAccessoryAudio && CurrentAccessoryAudio->IsPlaying();
  if (!isStillPlaying) CurrentAccessoryAudio = audio.PlayRandom(audio.dropPart);
}

void PetAccessoryView::PlayCollisionSound() {
  const Ref<AudioSource> sound = petScene->audioManager->Accessory(data.collisionSound);
  if (!sound || Clock::Now() - timeOfLastCollision < 0.15) return;
  timeOfLastCollision = Clock::Now();

  constexpr float minSpeed = 50;                  // slower collisions are silent
  const Vec2 velocity = rigidBody2D->Velocity();  // after the bounce, so upwards from the floor
  const float speed = velocity.y > minSpeed ? velocity.y : velocity.x;
  if (speed <= minSpeed) return;
  sound->SetVolume(std::min(1.f, speed / 150));
  sound->Play();
}

void PetAccessoryView::KeepBelowCeiling(const Contact& contact) {
  const Ref<Collider> walls = petScene->screenBoundsEdgeCollider;
  if (dragStarted || contact.other != walls->object) return;

  constexpr float touchingDistance = 2;  // a balloon may touch the ceiling
  const float heightAboveCeiling = layerOnePolygonCollider->Bounds().Top() - walls->Bounds().Top();
  if (heightAboveCeiling <= touchingDistance) return;
  object->SetPosition(object->Position() - Vec2(0, heightAboveCeiling));
  rigidBody2D->Halt();
}
