#include "ui/DraggedPiece.h"

#include <algorithm>

#include "core/Constants.h"
#include "engine/drawing/graphics/Group.h"

COMPONENT(DraggedPiece)

// Resets the state, because this may be a copy of a piece that was held or flying.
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

// While the piece can't be caught, touches go to whatever it flies over.
void DraggedPiece::SetFlying(bool flying) {
  isFlying = flying;
  if (!canBeCaught || object->Get<Group>()) object->GetOrAdd<Group>()->catchesTouches = TakesTouches();
}

// --- Dragging

Vec2 DraggedPiece::NearestPointTo(Vec2 canvasPoint) const {
  Rect box = object->LocalRect();
  Vec2 point = object->CanvasToLocal(canvasPoint);
  return object->ToCanvas().Point(
      {std::clamp(point.x, box.x, box.Right()), std::clamp(point.y, box.Bottom(), box.Top())});
}

// Grips the piece where the finger went down, because a quick finger is far away by the time a drag begins. A flying
// piece has moved on since, so it's gripped at the nearest point.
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
