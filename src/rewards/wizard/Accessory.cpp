#include "rewards/wizard/Accessory.h"

#include <algorithm>
#include <cmath>

#include "core/helpers/SceneObjectExtensions.h"
#include "engine/scenes/Platform.h"
#include "localisation/Terms.h"
#include "rewards/wizard/WizardScene.h"

COMPONENT(Accessory)

void Accessory::Start() {
  Platform::onFocusChanged.Add(this, [this](bool hasFocus) {
    if (!hasFocus) Release(/*isInterrupted=*/true);
  });
}

void Accessory::SetOpacity(float opacity) {
  if (!IsCauldron()) return object->Get<Image>()->SetOpacity(opacity);
  wizardScene->cauldronBack->SetOpacity(opacity);
  wizardScene->cauldronFront->SetOpacity(opacity);
}

void Accessory::Unlock() {
  lockedOverlay->SetActive(false);
  SetOpacity(1);
}

std::string Accessory::CannotHoldMessage() const {
  const Wizard& wizard = wizardScene->currentWizardView->data;
  const bool canHold = accessoryType != "Staff" || object->name == wizard.staff;
  return canHold ? "" : Format(Terms::wizardCantUseStaff(), wizard.name);
}

// --- Dragging

void Accessory::OnBeginDrag(const PointerEvent& event) {
  const bool isCauldronBusy = IsCauldron() && !wizardScene->cauldronInteractable;
  if (!wizardScene->interactable || IsLocked() || isCauldronBusy) return;

  isHeld = true;
  isBeingDragged = true;
  dragOffset = object->Position() - event.pressPosition;
  PickUp();
}

void Accessory::OnDrag(const PointerEvent& event) {
  if (!isHeld) return;
  object->SetPosition(event.position + dragOffset);
  if (event.MayBeTap()) return;  // a tap mustn't open or close the shop, even if the finger slides

  if (!IsAtShop()) wizardScene->emporium->CloseEmporium();
  else if (accessoryType != "Potion") wizardScene->emporium->OpenEmporium();
}

// Returns true near the right edge. The wizard's hand doesn't count, although it's near the edge in a narrow window.
bool Accessory::IsAtShop() const {
  const float rightEdge = wizardScene->foreground->Corners()[2].x;
  const float handToEdge = rightEdge - wizardScene->currentWizardView->staff->Position().x;
  const float shopReach = std::min(350.f, handToEdge - 60);
  return std::abs(rightEdge - object->Position().x) < shopReach;
}

Task<void> Accessory::Release(bool isInterrupted) {
  if (!isHeld) co_return;
  isHeld = false;
  // Wait, because another potion may have fallen into the cauldron and started a transformation.
  while (!wizardScene->interactable) co_await NextFrame();
  OnDropped(isInterrupted);
}

void Accessory::PickUp() {
  MoveAccessoryIntoForeground();
  SetOpacity(1);
  wizardScene->currentWizardView->Dress();
}

void Accessory::MoveAccessoryIntoForeground() {
  inEmporium = false;
  wizardScene->audioManager->menuPop->Play();
  if (IsCauldron()) wizardScene->OnCauldronPickedUp();
  object->SetParent(wizardScene->foreground.Get());
  Tweens::ScaleTo(*object, 1, 0.2f);
}

// --- Settling

void Accessory::MoveToDesiredLocation() {
  const bool isAtShop = wizardScene->emporium->emporiumIsOpen;  // false while the shop is still sliding away
  const std::string cannotHoldMessage = CannotHoldMessage();
  const bool canHold = cannotHoldMessage.empty();
  if (!isAtShop && !canHold) wizardScene->OpenPopupMessage(cannotHoldMessage);

  const bool goesToShop = isAtShop || !canHold;
  WizardScene::Store("accessoryIsOnScreen", object->name, !goesToShop);  // the child may leave before it has arrived
  if (goesToShop) MoveAccessoryIntoEmporium();
  else MoveAccessoryIntoPosition();
}

Tween Accessory::FlyTo(const SceneObject& place) {
  Tweens::StopTweensOf(*object);
  return TweenSequence(this)
      .Append(DONaturalMove(*object, place.PositionInWorldUnits()))
      .Join(Tweens::RotateTo(*object, place.CanvasRotation(), 0.2f))
      .Join(Tweens::ScaleTo(*object, place.CanvasScale(), 0.2f));
}

Task<void> Accessory::MoveAccessoryIntoEmporium() {
  const auto hold = wizardScene->interactable.Hold();
  co_await WizardScene::ScrollIntoView(*wizardScene->emporium->emporiumScrollView, *positionInEmporium);
  co_await FlyTo(*positionInEmporium);
  wizardScene->audioManager->menuClick->Play();
  PutInEmporium();
}

Task<void> Accessory::MoveAccessoryIntoPosition() {
  const auto hold = wizardScene->interactable.Hold();
  co_await FlyTo(*positionInScene);
  wizardScene->audioManager->menuClick->Play();
  PutInScene();
  wizardScene->currentWizardView->Dress();
}

void Accessory::AttachTo(SceneObject& place) {
  Tweens::StopTweensOf(*object);
  object->SetParent(&place, SceneObject::Keep::LocalTransform);
  object->SetLocalPosition({});
  object->SetRotation(0);
  object->SetScale(1);
  isHeld = false;
  isBeingDragged = false;
}

void Accessory::PutInScene() {
  AttachTo(*positionInScene);
  inEmporium = false;
  if (IsCauldron()) wizardScene->OnCauldronPlaced();
  else SetOpacity(0);  // the wizard's picture already shows it
  WizardScene::Store("accessoryIsOnScreen", object->name, true);
}

void Accessory::PutInEmporium() {
  AttachTo(*positionInEmporium);
  inEmporium = true;
  SetOpacity(1);
  WizardScene::Store("accessoryIsOnScreen", object->name, false);
}
