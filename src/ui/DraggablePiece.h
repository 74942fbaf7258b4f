// A piece that the child can drag or tap, and that code can send to a position. Its owner decides what a drop does:
//
//   Ref<DraggablePiece> piece = counter->Add<DraggablePiece>();
//   piece->onDrop = {this, [this, piece] {
//     if (Util::Intersects(*piece->object, *plate)) piece->FlyTo(*plate);
//     else piece->FlyHome();
//   }};
//
// Positions are relative to the piece's parent, so they stay valid if the whole board moves or scales. To lock a piece,
// disable this component: it can still fly, but drags go to an ancestor.
// A pile of pieces can let the child drag a fresh copy: `event.TransferGestureTo(copy)`. Copies have no callbacks.
#pragma once

#include <optional>

#include "engine/input/Pointer.h"
#include "engine/tweens/Tween.h"
#include "ui/Callback.h"

class DraggablePiece : public Component,
                       public HandlesBeginDrag,
                       public HandlesDrag,
                       public HandlesEndDrag,
                       public HandlesPointerClick {
 public:
  Callback<> onBeginDrag;  // when it's picked up; the owner may reparent it
  Callback<> onDrag;       // after each move; the owner may correct its position
  Callback<> onDrop, onTap;
  Callback<> onLanded;  // when a flight has reached its target

  std::optional<Vec2> home;  // by default, its position before it was first moved
  // If true, the child can also touch the piece while it flies, and a drag ends the flight.
  bool draggableInFlight = false;
  bool bringToFrontOnDrag = true;  // moves in front of its siblings when it's picked up

  bool IsHeld() const { return isHeld; }
  bool IsFlying() const { return isFlying; }
  Vec2 FingerPosition() const { return finger; }  // in canvas units; after a drop, the finger's last position

  // Ends a drag or an earlier flight. By default, short distances take less time.
  Tween FlyTo(Vec2 localPosition, std::optional<float> seconds = {});
  Tween FlyTo(const SceneObject& target) { return FlyTo(LocalPositionOf(target)); }
  Tween FlyHome() { return FlyTo(home.value_or(object->LocalPosition())); }
  void StopFlight() { flight.Stop(); }
  Vec2 LocalPositionOf(const SceneObject& other) const { return other.ConvertPointTo(*object->Parent(), {}); }

  void Awake() override;
  void OnDisable() override { isHeld = false; }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(draggableInFlight, bringToFrontOnDrag)

 private:
  Vec2 finger;
  Vec2 grip;        // offset from the finger to the piece, in canvas units
  Vec2 pickedUpAt;  // if the device cancels the touch, the piece is dropped here, and the finger counts as being here
  bool isHeld = false, isFlying = false;
  Tween flight;

  bool AcceptsTouches() const { return !isFlying || draggableInFlight; }
  void RememberHome();
  void SetFlying(bool flying);
  void SetCatchesTouches(bool on);
  Vec2 NearestPointTo(Vec2 canvasPosition) const;
};
