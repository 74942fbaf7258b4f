// Events from fingers and the mouse, and which objects get them.
//
//   class Tile : public Component, public HandlesPointerDown, public HandlesDrag { … };   // a component
//   ListenToPointer(*tile, PointerKind::Drag, this, [this](const PointerEvent& event) { … });  // any object
//   <shape down="Grab" drag="Follow" endDrag="Drop"/>                                          // layout files
//
// Each event starts at the topmost object hit, and goes up to the first object with a running component for that kind
// of event. All such components of this object get it, and it goes no further.
//
// - Enter comes before down. Up goes to the object that got down. Enter and exit follow the finger, even while another
//   object holds the gesture. A mouse also sends them while no button is pressed. When a finger lifts, the order is up,
//   click, end of drag, exit.
// - A drag only begins if the object hit or one of its ancestors handles drags. The nearest such object then holds the
//   gesture, and gets the up when the finger lifts. If another object was pressed, it gets its up when the drag begins.
//   After a drag, there is no click. If nothing handles drags, a finger that slides on a button still clicks it when it
//   lifts there.
// - Children's fingers slide as they tap. So a drag begins after 10 canvas units, but only after 40 if the finger is on
//   something clickable, such as a button in a list (see also StartsDragsEarly). If the finger slides by less than 40
//   units, a click counts where the finger went down.
// - If the object that holds the gesture is destroyed or switched off, there is no up and no end of drag.
// - Only one finger counts at a time, unless a scene allows two. If it just rests on empty space, on a background or on
//   a list, or holds a key of the app's keyboard, the next finger replaces it.
// - Children often tap twice. The second tap is ignored if another object has appeared in that place. IgnoredInput.h
//   has functions for everything else that should be ignored.
#pragma once

#include "engine/input/IgnoredInput.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

enum class PointerKind { Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag };

struct PointerEvent {
  PointerKind kind;
  int finger = 0;
  Vec2 position;  // of the finger, in canvas units
  Vec2 positionInWorldUnits;
  Ref<SceneObject> hit;      // the topmost object at that position; null if there is none
  Ref<SceneObject> handler;  // the object that gets this event
  bool isDragging = false;
  Vec2 pressPosition;          // where the finger went down
  float maxSlideDistance = 0;  // the farthest that the finger has been from pressPosition
  // True if the system has cancelled the touch, because it was a palm or a system gesture. Check this wherever the end
  // of a gesture counts as an answer, or may count as a tap.
  bool isCancelled = false;

  // If the finger has slid less than this, the gesture may still be a tap, even if a drag has already begun.
  static constexpr float maxTapSlide = 40;
  bool MayBeTap() const { return maxSlideDistance < maxTapSlide && !isCancelled; }

  // Passes the gesture to another object, which gets the remaining drag, up and end-of-drag events in place of the
  // previous one. If a drag has begun, the new object also gets a begin drag immediately.
  void TransferGestureTo(const Ref<SceneObject>& newHandler) const;
  // Cancels the drag: there are no further drag events, no end of drag and no click.
  void CancelDrag() const;
};

// Interfaces for components that handle pointer events.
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

// Marks a component that a finger writes on. Drags begin after a short slide there, even though it also takes clicks.
struct StartsDragsEarly {};

// Implemented by components that keep moving by themselves, such as a list after a flick. A tap on a gliding list
// clicks nothing in it.
struct HasInertia {
  virtual bool IsGliding() const = 0;
};

// Lets any object have listeners for pointer events. Only handles the kinds of event that have a listener, and none
// while disabled. These attributes add this component to an object: enter, exit, down, up, click, beginDrag, drag,
// endDrag.
class PointerEvents : public Component {
 public:
  Event<const PointerEvent&> onEnter, onExit, onDown, onUp, onClick, onBeginDrag, onDrag, onEndDrag;

  Event<const PointerEvent&>& Of(PointerKind kind);

  FIELDS(onEnter, onExit, onDown, onUp, onClick, onBeginDrag, onDrag, onEndDrag)
};

ListenerId ListenToPointer(SceneObject& object, PointerKind kind, EngineObject* owner,
                           std::function<void(const PointerEvent&)> listener);

namespace Input {

Vec2 PointerPosition();  // in canvas units; the last known one if no finger is down
bool IsFingerDown();
Vec2 WheelDelta();  // how far the wheel has turned in this frame, in notches; up is positive

// Lets a second finger make its own gesture, even on the same object; `PointerEvent::finger` tells the two apart. A
// scene change resets this, but a finger that is already down can finish its gesture.
void AllowSecondFinger(bool allowed);

// Returns the topmost object that catches touches at this position.
Ref<SceneObject> TopmostObjectAt(Vec2 position);

// For the platform layer, keyboard navigation and the test driver. Fingers beyond those allowed are ignored.
inline constexpr int mouse = -1;  // the mouse's finger number; real fingers count from 0
void ReportPointerMoved(int finger, Vec2 position);
void ReportPointerPressed(int finger, Vec2 position);
void ReportPointerReleased(int finger, Vec2 position);
void ReportWheelTurned(Vec2 notches);

// Called once per frame, after the system's events and before Start and Update. All keys, characters and wheel turns
// since the last call then count as those of this frame.
void Update();
void Reset();  // forgets pressed keys and fingers, and the focus

}  // namespace Input
