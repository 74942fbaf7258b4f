#include "ui/DraggablePiece.h"

#include <algorithm>

#include "core/Constants.h"
#include "engine/drawing/graphics/Group.h"

COMPONENT(DraggablePiece)

// Resets the state, because this may be a copy of a piece that was held or flying.
void DraggablePiece::Awake() {
  isHeld = false;
  if (isFlying) SetFlying(false);
}

void DraggablePiece::RememberHome() {
  if (!home) home = object->LocalPosition();
}

// --- Flying

Tween DraggablePiece::FlyTo(Vec2 localPosition, std::optional<float> seconds) {
  constexpr float unitsPerSecond = 1000;
  float natural =
      std::min(Distance(object->LocalPosition(), localPosition) / unitsPerSecond, Constants::naturalMoveTime);
  RememberHome();
  StopFlight();
  isHeld = false;
  SetFlying(true);
  flight = Tweens::MoveLocalTo(*object, localPosition, seconds.value_or(natural));
  flight.WhenStopped(this, [this] { SetFlying(false); });
  return flight.Then(this, [this] {
    SetFlying(false);
    onLanded.Call();
  });
}

// While the piece can't be caught, touches go to whatever it flies over.
void DraggablePiece::SetFlying(bool flying) {
  isFlying = flying;
  if (!draggableInFlight || object->Get<Group>()) object->GetOrAdd<Group>()->catchesTouches = AcceptsTouches();
}

// --- Dragging

Vec2 DraggablePiece::NearestPointTo(Vec2 canvasPosition) const {
  Rect box = object->LocalRect();
  Vec2 point = object->CanvasToLocal(canvasPosition);
  return object->LocalToCanvas().Point(
      {std::clamp(point.x, box.x, box.Right()), std::clamp(point.y, box.Bottom(), box.Top())});
}

// Grips the piece where the finger went down, because a quick finger is far away by the time a drag begins. A flying
// piece has moved on since, so it's gripped at the nearest point.
void DraggablePiece::OnBeginDrag(const PointerEvent& event) {
  if (!AcceptsTouches()) return;
  grip = object->Position() - (isFlying ? NearestPointTo(event.pressPosition) : event.pressPosition);
  finger = event.position;
  RememberHome();
  StopFlight();
  isHeld = true;
  if (bringToFrontOnDrag) object->SetAsLastSibling();
  onBeginDrag.Call();
}

void DraggablePiece::OnDrag(const PointerEvent& event) {
  if (!isHeld) return;
  finger = event.position;
  object->SetPosition(finger + grip);
  onDrag.Call();
}

void DraggablePiece::OnEndDrag(const PointerEvent&) {
  if (std::exchange(isHeld, false)) onDrop.Call();
}

void DraggablePiece::OnPointerClick(const PointerEvent& event) {
  if (!AcceptsTouches() || event.isDragging) return;
  finger = event.position;
  onTap.Call();
}
