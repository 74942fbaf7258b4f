// Shows part of some larger content, which scrolls with a finger or the mouse wheel.
//
//   <scroll size="800 600" change="ShowProgress">
//     <column name="content" anchor="top wide" gap="16"> … </column>
//     <object anchor="right high" size="12 0"> <shape name="scrollBar"/> </object>
//   </scroll>
//
// content                     the object named "content"; you can replace it at any time
// scrollBar                   optional; its place within its parent shows which part is visible, and it can be dragged.
//                             Both are hidden while all of the content is visible.
// horizontal, vertical        whether the finger and the wheel scroll along this axis; by default, only vertical
// inertia="no"                stops as soon as the finger lifts
// change, begin, end          actions for when the content has moved, a finger starts to scroll, and it lifts
//
// Positions: y is 1 at the top and 0 at the bottom, x is 0 on the left and 1 on the right. Content that fits stays at
// the top left, and a finger that slides on one of its buttons still presses the button. The change event is sent
// whatever has moved the content, but setting the position inside that event doesn't send another one.
#pragma once

#include <optional>

#include "engine/input/Pointer.h"
#include "engine/tasks/Task.h"

class ScrollDrag;

class ScrollView : public Component, public HasInertia {
 public:
  Ref<SceneObject> content;
  OptionalRef<SceneObject> scrollBar;
  bool horizontal = false, vertical = true, inertia = true;
  Event<Vec2> onChange;  // with the position
  Event<> onBegin, onEnd;

  Vec2 Position() const;
  void SetPosition(Vec2 fraction);  // also stops the content if it's moving
  void SetVerticalPosition(float fractionFromBottom) { SetPosition({Position().x, fractionFromBottom}); }
  void SetHorizontalPosition(float fractionFromLeft) { SetPosition({fractionFromLeft, Position().y}); }
  // Call this when content was added or removed at the start: dragging and gliding continue from the new position.
  void Shift(Vec2 offset);

  // The speed of the content in canvas units per second. Positive y moves it up, to show what is further down.
  Vec2 Velocity() const { return speed; }
  void SetVelocity(Vec2 value);
  void Stop();

  bool IsDragged() const { return *dragging; }
  bool LastDragMayBeTap() const { return wasTap; }  // the last drag may have been a tap that slid
  bool CanScroll() const;
  bool IsGliding() const override;  // true if the content rolls on too fast to aim at anything in it

  void Awake() override;
  void OnDisable() override;
  void Update() override;      // handles the wheel
  void LateUpdate() override;  // sends the change event and updates the scroll bar

  FIELDS(content, scrollBar, horizontal, vertical, inertia, onChange, onBegin, onEnd)
  ACTIONS(Stop)

 protected:
  // Returns how far the content has moved from the top left: x goes from 0 to negative, y from 0 to positive.
  Vec2 Offset() const;
  void MoveTo(Vec2 offset);
  void GlideTo(Vec2 offset);     // covers nine tenths of the way in 0.3 s
  virtual void OnDragEnded() {}  // called when the finger lifts; can choose where to stop with GlideTo
  virtual void Rest() {}         // called every frame while nothing drags or moves the content
  // Called when the wheel turns over this view. Positive x scrolls to the right, and positive y up.
  virtual void OnWheelTurned(Vec2 notches);
  SceneObject& Viewport() const { return content && content->Parent() ? *content->Parent() : *object; }

 private:
  friend class ScrollDrag;
  bool wasTap = false;
  Vec2 speed;
  std::optional<Vec2> goal;
  Vec2 notifiedPosition;  // at the last change event
  bool isNotifying = false;
  ResetOnCopy<bool> dragging = false, moving = false;
  Vec2 grabPosition, grabbedOffset;  // positions of finger and content when the drag began
  Vec2 barGrabPosition;              // relative to the bar's lower left corner
  Vec2 lastOffset;                   // to notice when other code moves the content
  Vec2 lastRange{-1, -1};
  Ref<SceneObject> lastContent;
  Ref<ScrollDrag> drag;

  Vec2 Range() const;               // how much larger the content is than the viewport
  Vec2 EnabledScrollRange() const;  // the same, but 0 on axes that are switched off
  Vec2 Within(Vec2 offset) const;
  bool IsOutOfRange(Vec2 offset) const;
  bool CanFollow(Vec2 movement) const;
  Ref<SceneObject> OuterViewThatCanFollow(Vec2 movement) const;
  bool ReceivesWheel() const;
  void MoveContent(Vec2 offset);
  void ResetIfReplaced();
  void ClampIfResized();
  void BeginDrag(const PointerEvent& event);
  void Drag(const PointerEvent& event);
  void EndDrag();
  void EnsureMoving();
  Task<void> Move();
  void Step(float seconds);
  void MeasureDragSpeed(float seconds);
  void Glide(float seconds);
  void NotifyChange();
  void UpdateScrollBar();
  void BeginBarDrag(Vec2 finger);
  void DragBar(Vec2 finger);
  bool IsTouched() const;
};
