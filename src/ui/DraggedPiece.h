// Something that the child drags or taps, and that flies to a place when it is told to. What a drop means is up to
// its owner:
//
//   Ref<DraggedPiece> piece = counter->Add<DraggedPiece>();
//   piece->onDrop = {this, [this, piece] {
//     if (Util::Intersects(*piece->object, *plate)) piece->FlyTo(*plate);
//     else piece->FlyHome();
//   }};
//
// Places are in the space of the piece's parent, so they hold when the whole board is moved or scaled. To lock a piece,
// switch the component off: drags then go to what it lies on, and it can still fly.
// A pile gives its finger to a fresh copy with `event.HandOver(copy)`. A copy has no callbacks.
#pragma once

#include <optional>

#include "engine/input/Pointer.h"
#include "engine/tweens/Tween.h"
#include "ui/Callback.h"

class DraggedPiece : public Component,
                     public HandlesBeginDrag,
                     public HandlesDrag,
                     public HandlesEndDrag,
                     public HandlesPointerClick {
 public:
  Callback<> onBegin;  // it has been picked up; the owner may give it another parent
  Callback<> onMove;   // it has followed the finger; the owner may correct its place
  Callback<> onDrop, onTap;
  Callback<> onLanded;  // a flight has reached its goal

  std::optional<Vec2> home;  // unless set: where it stood when it was first moved
  bool canBeCaught = false;  // in flight too it takes touches, and a drag ends the flight
  bool comesToFront = true;  // of its siblings, when it is picked up

  bool IsHeld() const { return isHeld; }
  bool IsFlying() const { return isFlying; }
  Vec2 Finger() const { return finger; }  // on the canvas: where it holds the piece, or let it go

  // Takes the piece from the finger, or from the flight before. Without seconds, short ways take less time.
  Tween FlyTo(Vec2 place, std::optional<float> seconds = {});
  Tween FlyTo(const SceneObject& target) { return FlyTo(PlaceOf(target)); }
  Tween FlyHome() { return FlyTo(home.value_or(object->LocalPosition())); }
  void StopFlight() { flight.Stop(); }
  Vec2 PlaceOf(const SceneObject& other) const { return other.PointTo(*object->Parent(), {}); }

  void Awake() override;
  void OnDisable() override { isHeld = false; }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(canBeCaught, comesToFront)

 private:
  Vec2 finger;
  Vec2 grip;  // from the finger to the piece, on the canvas
  bool isHeld = false, isFlying = false;
  Tween flight;

  bool TakesTouches() const { return !isFlying || canBeCaught; }
  void RememberHome();
  void SetFlying(bool flying);
  Vec2 NearestPointTo(Vec2 canvasPoint) const;
};
