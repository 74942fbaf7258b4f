// What one finger does from its press until it lifts, and which objects get the events. The rules are in Pointer.h.
// Only for use within engine/input.
#pragma once

#include <optional>

#include "engine/input/Pointer.h"

class PointerGesture {
 public:
  int finger = 0;
  Vec2 position;

  bool IsDown() const { return isDown; }
  bool IsOver() const { return !isDown && !isLifting; }
  // Returns true if a new finger may take over, because this one only rests on the screen or holds a key.
  bool CanBeReplaced() const { return IsIdle() || HoldsKey(); }

  // Set the position first.
  void Press();
  void Move();
  void Lift();
  void GiveWay();  // a new finger replaces this one; only if CanBeReplaced()
  void Cancel();   // the system has cancelled the touch: see CancelledTouches.h
  void Update();   // call this every frame while the finger is down

  void TransferTo(const Ref<SceneObject>& newHandler);
  void CancelDrag();

 private:
  Vec2 pressPosition;
  float maxSlideDistance = 0;
  bool isDown = false, isDragging = false, isCancelled = false;
  bool isLifting = false;           // true while the up event is sent: the gesture can still be handed over then
  Ref<SceneObject> hit;             // the topmost object under the finger
  Ref<SceneObject> pressed;         // gets the up
  Ref<SceneObject> clicked;         // gets the click, if the finger lifts there
  Ref<SceneObject> dragged;         // gets the drag, if there is one
  Ref<SceneObject> entered, exits;  // the objects that got the enter event, and will get the exit event

  void Send(const Ref<SceneObject>& to, PointerKind kind);
  void Hover(const Ref<SceneObject>& newHit);
  void ChooseTargets(const Ref<SceneObject>& touched);
  void DropInactiveTargets();

  float DragThreshold() const;
  void BeginDrag();

  // Where a click counts, and the topmost object there.
  struct Click {
    Vec2 position;
    Ref<SceneObject> hit;
  };
  void LiftFrom(const Ref<SceneObject>& lastHit);
  std::optional<Click> FindClick() const;
  void SendClick(const Click& click);
  void StopHovering();

  bool IsIdle() const;
  bool HoldsKey() const;
};
