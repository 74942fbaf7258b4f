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
  const float distance = Distance(object->LocalPosition(), localPosition);
  const float defaultSeconds = std::min(distance / unitsPerSecond, Constants::naturalMoveTime);
  RememberHome();
  StopFlight();
  isHeld = false;

  SetFlying(true);
  flight = Tweens::MoveLocalTo(*object, localPosition, seconds.value_or(defaultSeconds));
  flight.WhenStopped(this, [this] { SetFlying(false); });
  return flight.Then(this, [this] {
    SetFlying(false);
    onLanded.Call();
  });
}

// While the piece can't be caught, touches go to whatever it flies over.
void DraggablePiece::SetFlying(bool flying) {
  isFlying = flying;
  SetCatchesTouches(AcceptsTouches());
}

void DraggablePiece::SetCatchesTouches(bool on) {
  const bool hasGroup = bool(object->Get<Group>());
  if (on && !hasGroup) return;  // without a group, the piece always catches touches
  object->GetOrAdd<Group>()->catchesTouches = on;
}

// --- Dragging

// Returns the point of the piece's rectangle that is nearest to a position on the canvas.
Vec2 DraggablePiece::NearestPointTo(Vec2 canvasPosition) const {
  const Rect box = object->LocalRect();
  const Vec2 point = object->CanvasToLocal(canvasPosition);
  const float x = std::clamp(point.x, box.Left(), box.Right());
  const float y = std::clamp(point.y, box.Bottom(), box.Top());
  return object->LocalToCanvas().Point({x, y});
}

// Grips the piece where the finger went down, because a quick finger is far away by the time a drag begins. A flying
// piece has moved on since, so it's gripped at the nearest point.
void DraggablePiece::OnBeginDrag(const PointerEvent& event) {
  if (!AcceptsTouches()) return;
  const Vec2 grippedPoint = isFlying ? NearestPointTo(event.pressPosition) : event.pressPosition;
  grip = object->Position() - grippedPoint;
  finger = event.position;

  RememberHome();
  StopFlight();
  pickedUpAt = object->Position();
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

void DraggablePiece::OnEndDrag(const PointerEvent& event) {
  const bool wasHeld = std::exchange(isHeld, false);
  if (!wasHeld) return;
  if (event.isCancelled) {  // a palm on the screen isn't the child's mistake
    finger = pickedUpAt;    // not where the child gripped the piece, because that may be closer to another gap
    object->SetPosition(pickedUpAt);
  }
  onDrop.Call();
}

void DraggablePiece::OnPointerClick(const PointerEvent& event) {
  if (!AcceptsTouches() || event.isDragging) return;
  finger = event.position;
  onTap.Call();
}
