#include "rewards/pets/things/Tool.h"

#include "core/helpers/SceneObjectExtensions.h"
#include "rewards/pets/room/PetScene.h"

COMPONENT(Tool)

void Tool::Awake() {
  positionInScene = object->Parent();
  rigidBody2D = object->Get<RigidBody>();
}

void Tool::Start() {
  rigidBody2D->onContactStart.Add(this, [this](const Contact&) {
    const bool isStillPlaying = CurrentToolAudio && CurrentToolAudio->IsPlaying();
    PetAudioManager& audio = *petScene->audioManager;
    if (!isStillPlaying) CurrentToolAudio = audio.PlayRandom(audio.dropPart);
  });
  rigidBody2D->onContactEnd.Add(this, [this](const Contact&) { petScene->RecentreIfOffScreen(*rigidBody2D); });
}

void Tool::OnPointerDown(const PointerEvent& event) { DragOffset = object->Position() - event.position; }

void Tool::OnBeginDrag(const PointerEvent& event) {
  if (!petScene->interactable) return event.CancelDrag();
  rigidBody2D->body = BodyKind::Kinematic;
  rigidBody2D->continuous = true;
  rigidBody2D->Halt();
  object->SetParent(&*petScene->foreground);
  swing.Begin(object->Position());
}

void Tool::OnDrag(const PointerEvent& event) {
  object->SetPosition(event.position + DragOffset);
  swing.Step(object->Position());
}

void Tool::OnEndDrag(const PointerEvent&) {
  const float distanceToHook = positionInScene->CanvasToLocal(object->Position()).Length();
  const bool isNearHook = distanceToHook < positionInScene->Size().Length();
  if (isNearHook || petScene->IsOffScreen(object->LocalPosition())) MoveToolIntoPosition();
  else DropTool(/*setVelocity=*/true);
}

void Tool::DropTool(bool setVelocity) {
  object->Get<Collider>()->SetEnabled(true);
  if (setVelocity) rigidBody2D->SetVelocity(Pets::ClampLength(swing.VelocityFor(swing.Displacement()), maxSpeed));
  rigidBody2D->body = BodyKind::Dynamic;
  object->SetParent(&*petScene->foreground);
}

Task<void> Tool::MoveToolIntoPosition() {
  const auto hold = petScene->interactable.Hold();
  rigidBody2D->body = BodyKind::Static;
  const Tween turn = Tweens::RotateTo(*object, positionInScene->Rotation(), 0.2f);
  co_await DONaturalMove(*object, positionInScene->Position());
  co_await turn;
  petScene->audioManager->menuClick->Play();
  PutInPosition();
}

void Tool::PutInPosition() {
  rigidBody2D->body = BodyKind::Static;
  rigidBody2D->Halt();
  object->Get<Collider>()->SetEnabled(false);
  object->SetParent(&*positionInScene);
  object->SetLocalPosition({});
  object->SetRotation(0);
}
