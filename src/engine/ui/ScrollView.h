// Shows a part of something larger, which follows the finger and the wheel.
//
//   <scroll size="800 600" change="ShowProgress">
//     <column name="content" anchor="top wide" gap="16"> … </column>
//     <object anchor="right high" size="12 0"> <shape name="scrollBar"/> </object>
//   </scroll>
//
// content                     the object named "content"; it can be exchanged at any time
// scrollBar                   if there is one: it shows the part of its parent that is seen, and can be dragged.
//                             Neither is shown while all of the content is seen.
// horizontal, vertical        whether finger and wheel move it along this axis; vertical unless told otherwise
// inertia="no"                stops when the finger lifts
// change, begin, end          actions: the content has moved; a finger begins to scroll; it lifts
//
// Positions: 1 is the top and 0 the bottom, 0 is the left and 1 the right. Content that fits stands at the
// top left; then a finger that slides on a button in it still presses the button. The change event comes
// for whatever moves the content, but setting the position inside that event raises no second one.
#pragma once

#include <optional>

#include "engine/input/Pointer.h"
#include "engine/tasks/Task.h"

class ScrollDrag;

class ScrollView : public Component, public GlidesOn {
 public:
  Ref<SceneObject> content;
  Optional<SceneObject> scrollBar;
  bool horizontal = false, vertical = true, inertia = true;
  Event<Vec2> onChange;  // with the position
  Event<> onBegin, onEnd;

  Vec2 Position() const;
  void SetPosition(Vec2 position);
  void SetVerticalPosition(float position) { SetPosition({Position().x, position}); }
  void SetHorizontalPosition(float position) { SetPosition({position, Position().y}); }
  // For content that has grown or shrunk at its beginning: finger, wheel and speed go on from the new place.
  void Shift(Vec2 by);

  // Of the content, in canvas units a second: up is positive, and shows what is further down.
  Vec2 Speed() const { return speed; }
  void SetSpeed(Vec2 value);
  void Stop();

  bool IsDragged() const { return *dragging; }
  bool WasTap() const { return wasTap; }  // the last drag may have been a tap that slid
  bool CanScroll() const;
  bool IsGliding() const override;  // too quickly to aim at something in it

  void Awake() override;
  void OnDisable() override;
  void Update() override;      // the wheel
  void LateUpdate() override;  // the event and the bar

  FIELDS(content, scrollBar, horizontal, vertical, inertia, onChange, onBegin, onEnd)
  ACTIONS(Stop)

 protected:
  // How far the content has moved from its upper left place: x from 0 down, y from 0 up.
  Vec2 Offset() const;
  void MoveTo(Vec2 offset);
  void GlideTo(Vec2 offset);  // in about 0.3 s
  virtual void LetGo() {}     // the finger lifts: GlideTo decides where it comes to rest
  virtual void Rest() {}      // nothing moves it
  SceneObject& Viewport() const { return content && content->Parent() ? *content->Parent() : *object; }

 private:
  friend class ScrollDrag;
  bool wasTap = false;
  Vec2 speed, told;
  std::optional<Vec2> goal;
  bool telling = false;
  LeftBehind<bool> dragging = false, moving = false;
  Vec2 grabbedAt, grabbedOffset;  // finger and content when the drag began
  Vec2 barGrabbedAt;              // from its lower left corner
  Vec2 lastOffset;                // to notice who else moves the content
  Vec2 lastRange{-1, -1};
  Ref<SceneObject> lastContent;
  Ref<ScrollDrag> drag;

  Vec2 Range() const;    // how much larger the content is
  Vec2 Movable() const;  // the same on the axes that are on, else 0
  Vec2 Within(Vec2 offset) const;
  bool IsBeyond(Vec2 offset) const;
  void KeepWithin();
  void Grab(const PointerEvent& event);
  void Drag(const PointerEvent& event);
  void EndDrag();
  void KeepMoving();
  Task<void> Move();
  void Step(float seconds);
  void TellChange();
  void ShowBar();
  void GrabBar(Vec2 finger);
  void DragBar(Vec2 finger);
  bool IsTouched() const;
};
