// The finger, or the mouse in its place: what is touched, and who hears of it.
//
//   class Tile : public Component, public HandlesPointerDown, public HandlesDrag { … };   // a component
//   ListenToPointer(*tile, PointerKind::Drag, this, [this](const PointerEvent& event) { … });  // any object
//   <shape down="Grab" drag="Follow" endDrag="Drop"/>                                          // layout files
//
// Each kind goes from the topmost thing hit upwards to the first object with a running component that
// handles that kind. All such components of that object get it, and it stops there.
//
// - Enter comes before down. Up goes to the object that got down. Enter and exit follow the finger's
//   place, whoever holds it; a mouse also hovers. At the lift: up, click, end of drag, exit.
// - A drag exists only when somebody takes it. It begins with the nearest object upwards that handles drags,
//   which from then on holds the gesture and gets the up at the lift. What else was pressed gets its up at
//   once, and there is no click. When nobody takes it, a finger that slid on a button still clicks when it
//   lifts there.
// - Small fingers slide as they tap. So a drag begins after 10 units, but after 40 on what takes clicks, such as a
//   button in a list (see also IsWrittenOn). Up to there, a click has the place where the finger went down.
// - When the holder is destroyed or switched off, the gesture ends quietly.
// - One finger counts at a time, but one that only rests on nothing, or on a list, gives way to the next.
// - Children tap twice: a second tap at the same place does nothing when something else has come up there.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

enum class PointerKind { Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag };

struct PointerEvent {
  PointerKind kind;
  int finger = 0;
  Vec2 position;  // the finger's place, in canvas units
  Vec2 worldPosition;
  Ref<SceneObject> hit;      // the topmost thing at that place; empty over nothing
  Ref<SceneObject> handler;  // the object that gets this event
  bool isDragging = false;   // a drag is on
  Vec2 pressedAt;            // where the finger went down
  float farthestSlide = 0;   // how far from there it has ever been

  // For drags that begin before a tap can be ruled out.
  static constexpr float tapSlidesUpTo = 40;
  bool MayBeTap() const { return farthestSlide < tapSlidesUpTo; }

  // Gives the running gesture to another object, which from now on gets drag, up and end of drag, and
  // begin drag at once when a drag is on. The one before gets nothing more of it.
  void HandOver(const Ref<SceneObject>& to) const;
  // The drag is off: no more of it, no end of drag and no click.
  void CancelDrag() const;
};

// What a component implements to hear of the pointer.
struct HandlesPointerEnter {
  virtual void OnPointerEnter(const PointerEvent& event) = 0;
};
struct HandlesPointerExit {
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};
struct HandlesPointerDown {
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct HandlesPointerUp {
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};
struct HandlesPointerClick {
  virtual void OnPointerClick(const PointerEvent& event) = 0;
};
struct HandlesBeginDrag {
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
};
struct HandlesDrag {
  virtual void OnDrag(const PointerEvent& event) = 0;
};
struct HandlesEndDrag {
  virtual void OnEndDrag(const PointerEvent& event) = 0;
};

// What a finger writes on: its drags begin early, though it takes clicks as well.
struct IsWrittenOn {};

// What moves on by itself, such as a list after a flick. A finger that catches it clicks nothing in it.
struct GlidesOn {
  virtual bool IsGliding() const = 0;
};

// Listeners for any object. Handles only the kinds that have one; switched off, none of them.
// Attributes that bring it along: enter, exit, down, up, click, beginDrag, drag, endDrag.
class PointerEvents : public Component {
 public:
  Event<const PointerEvent&> onEnter, onExit, onDown, onUp, onClick, onBeginDrag, onDrag, onEndDrag;

  Event<const PointerEvent&>& Of(PointerKind kind);

  FIELDS(onEnter, onExit, onDown, onUp, onClick, onBeginDrag, onDrag, onEndDrag)
};

ListenerId ListenToPointer(SceneObject& object, PointerKind kind, Living* owner,
                           std::function<void(const PointerEvent&)> listener);

namespace Input {

Vec2 PointerPosition();  // in canvas units; the last one while no finger is down
bool IsFingerDown();
Vec2 Wheel();  // turned in this frame, in notches; y up

// Lets a second finger have a gesture of its own, on the same object too; `PointerEvent::finger` tells them apart.
// A scene change takes this back. A finger that is down by then goes on to its end.
void AllowSecondFinger(bool allowed);

// For second taps that would harm the same object, or come elsewhere. For this long a finger that goes down does
// nothing, unless it touches `spared` or a part of it.
void IgnorePressesFor(double seconds, const Ref<SceneObject>& spared = {});
// Only where the last finger was. On what stays in its place, see SecondTap.h.
void IgnoreSecondTap();
bool IgnoresPressAt(Vec2 position);

// The topmost thing that catches a touch there.
Ref<SceneObject> HitAt(Vec2 position);

// The gesture of the finger that did something last, also between events: see PointerEvent.
void HandOver(const Ref<SceneObject>& to);

// For the platform layer and the test driver. Fingers beyond those allowed are ignored.
inline constexpr int mouse = -1;  // stays where it is when its button is let go; fingers count from 0
void PointerMoved(int finger, Vec2 position);
void PointerPressed(int finger, Vec2 position);
void PointerReleased(int finger, Vec2 position);
void WheelTurned(Vec2 notches);

// Once a frame, after the events and before Start and Update: what has come since the last call counts
// as this frame's keys, characters and wheel.
void Update();
void Reset();  // nothing is pressed, held or in focus

}  // namespace Input
