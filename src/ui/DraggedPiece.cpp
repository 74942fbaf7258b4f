#include "ui/DraggedPiece.h"

#include <algorithm>

#include "core/Constants.h"
#include "engine/drawing/graphics/Group.h"

COMPONENT(DraggedPiece)

// A copy is neither held nor on its way.
void DraggedPiece::Awake() {
  isHeld = false;
  if (isFlying) SetFlying(false);
}

void DraggedPiece::RememberHome() {
  if (!home) home = object->LocalPosition();
}

// --- Flying

Tween DraggedPiece::FlyTo(Vec2 place, std::optional<float> seconds) {
  constexpr float unitsPerSecond = 1000;
  float natural = std::min(Distance(object->LocalPosition(), place) / unitsPerSecond, Constants::naturalMoveTime);
  RememberHome();
  StopFlight();
  isHeld = false;
  SetFlying(true);
  flight = Tweens::MoveLocalTo(*object, place, seconds.value_or(natural));
  flight.WhenStopped(this, [this] { SetFlying(false); });
  return flight.Then(this, [this] {
    SetFlying(false);
    onLanded.Call();
  });
}

// A quick finger reaches the piece that this one flies over.
void DraggedPiece::SetFlying(bool flying) {
  isFlying = flying;
  if (!canBeCaught || object->Get<Group>()) object->GetOrAdd<Group>()->catchesTouches = TakesTouches();
}

// --- The finger

Vec2 DraggedPiece::NearestPointTo(Vec2 canvasPoint) const {
  Rect box = object->LocalRect();
  Vec2 point = object->CanvasToLocal(canvasPoint);
  return object->ToCanvas().Point(
      {std::clamp(point.x, box.x, box.Right()), std::clamp(point.y, box.Bottom(), box.Top())});
}

// A quick finger is far from where it went down by now, and a flying piece has moved on since.
void DraggedPiece::OnBeginDrag(const PointerEvent& event) {
  if (!TakesTouches()) return;
  grip = object->Position() - (isFlying ? NearestPointTo(event.pressedAt) : event.pressedAt);
  finger = event.position;
  RememberHome();
  StopFlight();
  isHeld = true;
  if (comesToFront) object->SetAsLastSibling();
  onBegin.Call();
}

void DraggedPiece::OnDrag(const PointerEvent& event) {
  if (!isHeld) return;
  finger = event.position;
  object->SetPosition(finger + grip);
  onMove.Call();
}

void DraggedPiece::OnEndDrag(const PointerEvent&) {
  if (std::exchange(isHeld, false)) onDrop.Call();
}

void DraggedPiece::OnPointerClick(const PointerEvent& event) {
  if (!TakesTouches() || event.isDragging) return;
  finger = event.position;
  onTap.Call();
}
