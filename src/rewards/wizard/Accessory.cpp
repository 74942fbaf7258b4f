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
    if (!hasFocus) Release(true);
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
  if (accessoryType != "Staff" || object->name == wizard.staff) return "";
  return Format(Terms::wizardCantUseStaff(), wizard.name);
}

// --- Dragging

void Accessory::OnBeginDrag(const PointerEvent& event) {
  if (!wizardScene->interactable || IsLocked() || (IsCauldron() && !wizardScene->cauldronInteractable)) return;
  isHeld = isBeingDragged = true;
  dragOffset = object->Position() - event.pressPosition;
  PickUp();
}

void Accessory::OnDrag(const PointerEvent& event) {
  if (!isHeld) return;
  object->SetPosition(event.position + dragOffset);
  if (event.MayBeTap()) return;  // a tap mustn't open or close the shop, even if the finger slides
  const float rightEdge = wizardScene->foreground->Corners()[2].x;
  // Don't count the wizard's hand as part of the shop, although it's closer to the edge in a narrow window.
  const float handToEdge = rightEdge - wizardScene->currentWizardView->staff->Position().x;
  const float shopReach = std::min(350.f, handToEdge - 60);
  if (std::abs(rightEdge - object->Position().x) >= shopReach) wizardScene->emporium->CloseEmporium();
  else if (accessoryType != "Potion") wizardScene->emporium->OpenEmporium();
}

Task<void> Accessory::Release(bool lostFocus) {
  if (!isHeld) co_return;
  isHeld = false;
  // Wait, because another potion may have fallen into the cauldron and started a transformation.
  while (!wizardScene->interactable) co_await NextFrame();
  OnDropped(lostFocus);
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
  const std::string whoElse = CannotHoldMessage();
  if (!isAtShop && !whoElse.empty()) wizardScene->OpenPopupMessage(whoElse);
  const bool goesToShop = isAtShop || !whoElse.empty();
  WizardScene::Store("accessoryIsOnScreen", object->name, !goesToShop);  // the child may leave before it has arrived
  if (goesToShop) MoveAccessoryIntoEmporium();
  else MoveAccessoryIntoPosition();
}

Tween Accessory::FlyTo(const SceneObject& place) {
  Tweens::StopTweensOf(*object);
  return TweenSequence(this)
      .Append(DONaturalMove(*object, place.PositionInWorldUnits()))
      .Join(Tweens::RotateTo(*object, place.WorldRotation(), 0.2f))
      .Join(Tweens::ScaleTo(*object, place.WorldScale(), 0.2f));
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
  isHeld = isBeingDragged = false;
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
