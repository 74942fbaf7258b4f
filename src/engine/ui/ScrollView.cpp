#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Clock.h"

COMPONENT(ScrollView)
ELEMENT(scroll, "ScrollView", "Mask", "Graphic")  // the graphic is invisible; it catches touches between the rows

// Handles the drags of a scroll view. Disabled while there is nothing to scroll.
class ScrollDrag : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  Ref<ScrollView> view;
  void OnBeginDrag(const PointerEvent& event) override { view->BeginDrag(event); }
  void OnDrag(const PointerEvent& event) override { view->Drag(event); }
  void OnEndDrag(const PointerEvent& event) override { view->EndDrag(); }
};
COMPONENT(ScrollDrag)

namespace {
constexpr float scrollWheelStep = 160;      // canvas units per notch
constexpr float scrollFriction = 2;         // how quickly a free movement slows down, per second
constexpr float scrollPull = 14;            // how quickly it is pulled to its goal or back into range, per second
constexpr float scrollRounding = 0.1f;      // canvas units
constexpr float scrollTooQuickToAim = 200;  // canvas units per second
constexpr float scrollSlowest = 12;         // canvas units per second; anything slower stops

// Returns how far the content follows a finger that pulls it past its end by `beyond`. It follows less and less, and
// never further than `size`, the size of the viewport.
float RubberBand(float beyond, float size) {
  constexpr float firstSpeed = 0.55f;  // just beyond the end, as a fraction of the finger's speed
  return std::copysign((1 - 1 / (std::abs(beyond) * firstSpeed / size + 1)) * size, beyond);
}

// Returns the finger's velocity, smoothed over the last few frames.
Vec2 FingerVelocity(Vec2 velocityBefore, Vec2 movement, float seconds) {
  constexpr float smoothingSeconds = 0.05f;
  return Lerp(velocityBefore, movement / seconds, 1 - std::exp(-seconds / smoothingSeconds));
}

// Moves towards 0 like a critically damped spring, which is as quick as it can be without swinging back and forth.
void SpringToZero(float& distance, float& speed, float seconds) {
  const float pull = speed + scrollPull * distance;
  const float fade = std::exp(-scrollPull * seconds);
  speed = (speed - scrollPull * pull * seconds) * fade;
  distance = (distance + pull * seconds) * fade;
  const bool isStillMoving = std::abs(distance) > 0.5f || std::abs(speed) > scrollSlowest;
  if (!isStillMoving) distance = speed = 0;
}

void SlowDown(float& distance, float& speed, float seconds) {
  speed *= std::exp(-scrollFriction * seconds);
  distance += speed * seconds;
  if (std::abs(speed) < scrollSlowest) speed = 0;
}
}  // namespace

// --- Position

Vec2 ScrollView::Offset() const {
  if (!content || !content->Parent()) return {};
  const Rect contentRect = content->LocalRect();
  const Rect viewportRect = Viewport().LocalRect();
  const Vec2 position = content->LocalPosition();
  const Vec2 scale = content->Scale();
  const float left = position.x + contentRect.Left() * scale.x;
  const float top = position.y + contentRect.Top() * scale.y;
  return {left - viewportRect.Left(), top - viewportRect.Top()};
}

Vec2 ScrollView::Range() const {
  if (!content || !content->Parent()) return {};
  constexpr float minRange = 0.5f;  // canvas units
  const Vec2 excess = content->Size() * content->Scale() - Viewport().Size();
  return {excess.x > minRange ? excess.x : 0, excess.y > minRange ? excess.y : 0};
}

Vec2 ScrollView::EnabledScrollRange() const { return Range() * Vec2(horizontal, vertical); }
bool ScrollView::CanScroll() const { return EnabledScrollRange() != Vec2(); }
bool ScrollView::IsGliding() const { return !*dragging && !goal && speed.Length() > scrollTooQuickToAim; }

// Clamps the offset to where the content can scroll. Axes that are switched off keep their current offset.
Vec2 ScrollView::Within(Vec2 offset) const {
  const Vec2 range = Range();
  Vec2 clamped = Offset();
  if (horizontal) clamped.x = std::clamp(offset.x, -range.x, 0.f);
  if (vertical) clamped.y = std::clamp(offset.y, 0.f, range.y);
  return clamped;
}

bool ScrollView::IsOutOfRange(Vec2 offset) const { return Distance(Within(offset), offset) > scrollRounding; }

void ScrollView::MoveContent(Vec2 offset) {
  if (!content || !content->Parent()) return;
  content->SetAnchoredPosition(content->AnchoredPosition() + offset - Offset());
}

void ScrollView::MoveTo(Vec2 offset) {
  if (!content || !content->Parent()) return;
  MoveContent(offset);
  lastOffset = Offset();
}

Vec2 ScrollView::Position() const {
  const Vec2 range = Range();
  const Vec2 offset = Offset();
  return {range.x > 0 ? -offset.x / range.x : 0, range.y > 0 ? 1 - offset.y / range.y : 1};
}

void ScrollView::SetPosition(Vec2 fraction) {
  const Vec2 range = Range();
  Vec2 offset = Offset();
  if (range.x > 0) offset.x = -std::clamp(fraction.x, 0.f, 1.f) * range.x;
  if (range.y > 0) offset.y = (1 - std::clamp(fraction.y, 0.f, 1.f)) * range.y;
  Stop();
  MoveTo(offset);
  lastContent = content;  // or ResetIfReplaced would move new content back to its start
  NotifyChange();
}

void ScrollView::Shift(Vec2 offset) {
  grabbedOffset += offset;
  if (goal) *goal += offset;
  MoveTo(Offset() + offset);
}

void ScrollView::NotifyChange() {
  if (isNotifying || Position() == notifiedPosition) return;
  isNotifying = true;
  onChange.Call(Position());
  isNotifying = false;
  notifiedPosition = Position();
}

// --- Dragging

void ScrollView::Awake() {
  drag = object->GetOrAdd<ScrollDrag>();
  drag->view = this;
  speed = {};
  goal.reset();
  isNotifying = false;
  notifiedPosition = Position();
  lastOffset = Offset();

  if (!scrollBar) return;
  ListenToPointer(*scrollBar, PointerKind::Down, this,
                  [this](const PointerEvent& event) { BeginBarDrag(event.position); });
  ListenToPointer(*scrollBar, PointerKind::Drag, this, [this](const PointerEvent& event) { DragBar(event.position); });
}

void ScrollView::OnDisable() {
  if (*dragging) EndDrag();
  Stop();
  if (drag) drag->SetEnabled(false);
}

// Returns true if this view can scroll in the main direction of the movement.
bool ScrollView::CanFollow(Vec2 movement) const {
  const Vec2 range = EnabledScrollRange();
  const bool isSideways = std::abs(movement.x) > std::abs(movement.y);
  return isSideways ? range.x > 0 : range.y > 0;
}

Ref<SceneObject> ScrollView::OuterViewThatCanFollow(Vec2 movement) const {
  for (SceneObject* ancestor = object->Parent(); ancestor; ancestor = ancestor->Parent()) {
    const auto view = ancestor->Get<ScrollView>();
    if (view && view->IsActiveAndEnabled() && view->CanFollow(movement)) return ancestor;
  }
  return {};
}

void ScrollView::BeginDrag(const PointerEvent& event) {
  const Vec2 movement = event.position - event.pressPosition;
  if (!CanFollow(movement)) {
    const Ref<SceneObject> outerView = OuterViewThatCanFollow(movement);
    if (outerView) return event.TransferGestureTo(outerView);
  }

  Stop();
  dragging = true;
  grabPosition = Viewport().CanvasToLocal(event.position);
  grabbedOffset = lastOffset = Offset();
  EnsureMoving();
  onBegin.Call();
}

void ScrollView::Drag(const PointerEvent& event) {
  if (!*dragging || !content) return;
  wasTap = event.MayBeTap();

  const Vec2 wanted = grabbedOffset + Viewport().CanvasToLocal(event.position) - grabPosition;
  const Vec2 within = Within(wanted);
  const Vec2 beyond = wanted - within;
  const Vec2 range = EnabledScrollRange();
  const Vec2 viewportSize = Viewport().Size();
  Vec2 overshoot;
  if (range.x > 0) overshoot.x = RubberBand(beyond.x, viewportSize.x);
  if (range.y > 0) overshoot.y = RubberBand(beyond.y, viewportSize.y);

  MoveContent(within + overshoot);  // leaves `lastOffset` as it is, because the speed is measured once per frame
}

void ScrollView::EndDrag() {
  if (!*dragging) return;
  dragging = false;

  // The last movement arrives in the frame in which the finger lifts. On a slow device, that can be the whole flick.
  const Vec2 lastMovement = Offset() - lastOffset;
  if (lastMovement != Vec2() && Clock::DeltaTime() > 0)
    speed = FingerVelocity(speed, lastMovement, float(Clock::DeltaTime()));
  lastOffset = Offset();
  if (!inertia) speed = {};

  OnDragEnded();
  EnsureMoving();
  onEnd.Call();
}

void ScrollView::BeginBarDrag(Vec2 finger) {
  barGrabPosition = scrollBar->CanvasToLocal(finger) - scrollBar->LocalRect().Position();
}

void ScrollView::DragBar(Vec2 finger) {
  const SceneObject& track = *scrollBar->Parent();
  const Vec2 corner = track.CanvasToLocal(finger) - track.LocalRect().Position() - barGrabPosition;
  const Vec2 room = track.Size() - scrollBar->Size();
  if (vertical && room.y > 0) SetVerticalPosition(corner.y / room.y);
  if (!vertical && room.x > 0) SetHorizontalPosition(corner.x / room.x);
}

// Returns true if the pointer is over this view, and not over an inner scroll view that can scroll.
bool ScrollView::ReceivesWheel() const {
  const Ref<SceneObject> hit = Input::TopmostObjectAt(Input::PointerPosition());
  for (SceneObject* ancestor = hit.Get(); ancestor; ancestor = ancestor->Parent()) {
    if (ancestor == object.Get()) return true;
    const auto inner = ancestor->Get<ScrollView>();
    if (inner && inner->IsActiveAndEnabled() && inner->CanScroll()) return false;
  }
  return false;
}

void ScrollView::Update() {
  Vec2 wheel = Input::WheelDelta();
  if (wheel == Vec2() || !CanScroll() || *dragging || !ReceivesWheel()) return;
  if (!vertical) wheel = {wheel.x - wheel.y, 0};  // an ordinary wheel also scrolls sideways
  OnWheelTurned(wheel);
}

void ScrollView::OnWheelTurned(Vec2 notches) {
  const Vec2 offsetBefore = goal.value_or(Offset());
  GlideTo(Within(offsetBefore - notches * scrollWheelStep));
}

// --- Gliding

void ScrollView::SetVelocity(Vec2 value) {
  goal.reset();
  speed = {horizontal ? value.x : 0, vertical ? value.y : 0};
  lastOffset = Offset();
  EnsureMoving();
}

void ScrollView::Stop() {
  speed = {};
  goal.reset();
}

void ScrollView::GlideTo(Vec2 offset) {
  goal = offset;
  lastOffset = Offset();
  EnsureMoving();
}

void ScrollView::EnsureMoving() {
  if (!*moving) Move();
}

Task<void> ScrollView::Move() {
  moving = true;
  while (content && (*dragging || goal || speed != Vec2() || IsOutOfRange(Offset()))) {
    co_await NextFrame();
    if (content) Step(float(Clock::DeltaTime()));
  }
  moving = false;
}

bool ScrollView::IsTouched() const {
  if (!Input::IsFingerDown()) return false;
  Ref<SceneObject> hit = Input::TopmostObjectAt(Input::PointerPosition());
  return hit && hit->IsInSubtreeOf(*object);
}

void ScrollView::Step(float seconds) {
  if (seconds <= 0) return;
  if (*dragging) MeasureDragSpeed(seconds);
  else Glide(seconds);
}

// `Drag` has already moved the content.
void ScrollView::MeasureDragSpeed(float seconds) {
  if (!Input::IsFingerDown()) return EndDrag();  // another object has taken over the gesture
  const Vec2 offset = Offset();
  speed = FingerVelocity(speed, offset - lastOffset, seconds);
  lastOffset = offset;
}

// Moves the content to its goal or back into range, or lets it roll on after a flick.
void ScrollView::Glide(float seconds) {
  const Vec2 offset = Offset();
  const bool wasMovedByOthers = Distance(offset, lastOffset) > 0.5f;
  // A finger stops a flick, but not a movement to a goal.
  if (wasMovedByOthers || (!goal && IsTouched())) Stop();
  if (!horizontal) speed.x = 0;
  if (!vertical) speed.y = 0;

  const Vec2 restingOffset = goal.value_or(Within(offset));
  Vec2 distance = offset - restingOffset;
  auto step = [&](float& axisDistance, float& axisSpeed) {
    const bool isPulled = goal || std::abs(axisDistance) > scrollRounding;  // to the goal, or back into range
    if (isPulled) SpringToZero(axisDistance, axisSpeed, seconds);
    else SlowDown(axisDistance, axisSpeed, seconds);
  };
  step(distance.x, speed.x);
  step(distance.y, speed.y);
  MoveTo(restingOffset + distance);
  const bool hasReachedGoal = distance == Vec2() && speed == Vec2();
  if (hasReachedGoal) goal.reset();
}

void ScrollView::LateUpdate() {
  if (object->needsLayout) LayoutNow(*object);    // the content may have grown
  if (!*dragging) drag->SetEnabled(CanScroll());  // disabling it would cut off a drag
  ResetIfReplaced();
  ClampIfResized();
  if (!*moving) Rest();
  NotifyChange();
  UpdateScrollBar();
}

// Moves new content to its start.
void ScrollView::ResetIfReplaced() {
  if (content == lastContent) return;
  lastContent = content;
  Stop();
  MoveTo(Within({}));
}

// Moves the content back into range if its size or that of the view has changed.
void ScrollView::ClampIfResized() {
  const Vec2 range = Range();
  if (range == lastRange) return;
  lastRange = range;
  if (!*dragging && IsOutOfRange(Offset())) MoveTo(Within(Offset()));
}

void ScrollView::UpdateScrollBar() {
  if (!scrollBar || !content) return;

  auto alongBar = [&](Vec2 value) { return vertical ? value.y : value.x; };
  const float range = alongBar(Range());
  const float viewportSize = alongBar(Viewport().Size());
  const float position = alongBar(Position());
  const bool isNeeded = range > 0;
  scrollBar->SetActive(isNeeded);
  scrollBar->Parent()->SetActive(isNeeded);
  if (!isNeeded) return;

  constexpr float minBarFraction = 0.1f;  // otherwise, long content would make the bar tiny
  const float barFraction = std::max(minBarFraction, viewportSize / (viewportSize + range));
  const float start = std::clamp(position, 0.f, 1.f) * (1 - barFraction);
  if (vertical) scrollBar->SetAnchors({0, start}, {1, start + barFraction});
  else scrollBar->SetAnchors({start, 0}, {start + barFraction, 1});
  scrollBar->SetOffsetsFromAnchors({});
}
