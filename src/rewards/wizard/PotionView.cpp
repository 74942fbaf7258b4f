#include <algorithm>
#include <cmath>

#include "core/BuildSettings.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/physics/Collider.h"
#include "rewards/wizard/WizardScene.h"

COMPONENT(PotionView)

void PotionView::Start() {
  Accessory::Start();
  object->Get<RigidBody>()->onContactStart.Add(this, [this](const Contact& contact) { OnContactStart(contact); });
}

// --- The count

int PotionView::Uses() const { return std::max(0, WizardScene::Stored("potionsOwned").Get(data.key, 0)); }

void PotionView::AddUses(int change) { WizardScene::Store("potionsOwned", data.key, std::max(0, Uses() + change)); }

void PotionView::UpdateVisibility() {
  const bool isOwned = Uses() > 0 || BuildSettings::Instance->enableAllPotions;
  object->SetActive(isOwned && wizardScene->alreadyMixingPotion != this);
}

Ref<PotionView> PotionView::CopyTo(SceneObject& place) const {
  const Ref<PotionView> copy = Duplicate(*object, &place)->Get<PotionView>();
  copy->SetFalling(false);
  copy->AttachTo(place);
  copy->inShelf = true;  // until it's picked up
  return copy;
}

// --- Dragging

void PotionView::OnPointerClick(const PointerEvent&) {
  if (!wizardScene->interactable || !inShelf) return;

  wizardScene->audioManager->popupNotification->Play();
  std::optional<Wizard> wizard;
  if (data.family == Potion::transformium) wizard = Wizard::FromKey(data.key);
  wizardScene->potionInfoScroll->OpenPopup(data, Uses(), wizard);
}

void PotionView::PickUp() {
  SetFalling(false);
  object->SetParent(wizardScene->foreground.Get());
  object->SetAsLastSibling();
  Tweens::RotateTo(*object, 0, 0.2f);
  Tweens::ScaleTo(*object, 2, 0.3f);
  if (inShelf) wizardScene->audioManager->menuPop->Play();
  inEmporium = false;
  inShelf = false;
}

void PotionView::OnDropped(bool isInterrupted) {
  // A potion that is only partly over the shelf also goes back there. The child may have tapped a potion at the edge of
  // the shelf, with a finger that slid a little.
  const SceneObject& shelf = *wizardScene->potionsScrollView->object;
  const Vec2 offset = object->Position() - shelf.Position();
  constexpr float reachX = 200;  // a little more than half the shelf's width
  const float reachY = (shelf.Height() + object->Height()) / 2;
  const bool isAtShelf = std::abs(offset.x) < reachX && std::abs(offset.y) < reachY;
  if (isInterrupted || isAtShelf) MovePotionIntoShelf();
  else DropPotion();
}

// --- Falling

void PotionView::SetFalling(bool falls) {
  const Ref<RigidBody> body = object->Get<RigidBody>();
  body->Halt();
  body->SetEnabled(falls);
  object->Get<Collider>()->SetEnabled(falls);
}

void PotionView::DropPotion() {
  isBeingDragged = false;
  MoveIntoRoom();
  if (wizardScene->cauldron->IsPlaced()) AimAtCauldron();
  SetFalling(true);
  object->Get<RigidBody>()->AddAngularImpulse(5);
}

// If a potion started to fall behind a wall or in the floor, it would be lost.
void PotionView::MoveIntoRoom() {
  const auto roomCorners = wizardScene->foreground->Corners();
  const Vec2 bottomLeft = roomCorners[0];
  const Vec2 topRight = roomCorners[2];
  const Vec2 position = object->Position();
  const float x = std::clamp(position.x, bottomLeft.x + 100, topRight.x - 100);
  const float y = std::max(position.y, bottomLeft.y + 170);
  object->SetPosition({x, y});
}

// If the potion is level with the cauldron, it falls past it, because it could only get in through the side.
void PotionView::AimAtCauldron() {
  constexpr float cauldronHeight = 17;  // in world units, from the line where potions land inside
  const SceneObject& inside = *wizardScene->insideCauldron;
  const float distance = std::abs(object->PositionInWorldUnits().y - inside.PositionInWorldUnits().y);
  const bool mayFallIn = distance > cauldronHeight;
  wizardScene->SetCauldronCollidersEnabled(mayFallIn);
  if (mayFallIn) object->SetParent(wizardScene->insideCauldron.Get());
}

void PotionView::OnContactStart(const Contact& contact) {
  if (inShelf) return;  // this is a second contact in the same physics step

  const Ref<SceneObject>& inside = wizardScene->insideCauldron;
  const bool hasFallenIn = contact.other == inside && object->Parent() == inside.Get();
  if (!hasFallenIn) return PlayGlassChink();

  wizardScene->audioManager->splash->Play();
  ParticleManager& effects = *wizardScene->particleManager;
  effects.CreateParticleEffect(effects.potionSplash, wizardScene->cauldronParticlePosition, 1, {}, {0, 5});
  wizardScene->MixPotions(this);
}

void PotionView::PlayGlassChink() {
  const bool isStillPlaying = currentGlassChinkPlaying && currentGlassChinkPlaying->IsPlaying();
  if (isStillPlaying) return;

  const auto& chinks = wizardScene->audioManager->glassChinks;
  const int index = wizardScene->rand.Whole(0, int(chinks.size()));
  currentGlassChinkPlaying = chinks[size_t(index)];
  currentGlassChinkPlaying->Play();
}

// --- Back on the shelf

void PotionView::TakeToShelf() {
  PickUp();
  MovePotionIntoShelf();
}

Task<void> PotionView::MovePotionIntoShelf() {
  const auto hold = wizardScene->interactable.Hold();
  co_await WizardScene::ScrollIntoView(*wizardScene->potionsScrollView, *shelfParent);
  Tweens::StopTweensOf(*object);
  DONaturalMove(*object, potionPosition->PositionInWorldUnits());
  co_await Tweens::ScaleTo(*object, 1, 0.5f);
  wizardScene->audioManager->menuClick->Play();
  ResetPotion();
}

void PotionView::ResetPotion() {
  ReplacePotion();
  SetFalling(false);
  AttachTo(*potionPosition);
  inShelf = true;
  UpdateVisibility();
}

// Replaces the shelf's potion of the same kind with this copy, wherever that potion is now.
void PotionView::ReplacePotion() {
  for (Ref<PotionView>& potion : wizardScene->potions) {
    if (potion == this || potion->data.key != data.key) continue;
    if (wizardScene->alreadyMixingPotion == potion) wizardScene->alreadyMixingPotion = this;
    Destroy(potion->object);
    potion = this;
  }
}
