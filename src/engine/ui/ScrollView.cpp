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

// Returns how far the content moves beyond its end. It follows the finger less and less, and never further than the
// size of the viewport.
float RubberBand(float beyond, float size) {
  return std::copysign((1 - 1 / (std::abs(beyond) * 0.55f / size + 1)) * size, beyond);
}

Vec2 FingerVelocity(Vec2 before, Vec2 way, float seconds) {
  return Lerp(before, way / seconds, 1 - std::exp(-seconds / 0.05f));
}

// Moves towards 0 like a damped spring, without swinging back and forth.
void SpringToZero(float& distance, float& speed, float seconds) {
  float rest = speed + scrollPull * distance, fade = std::exp(-scrollPull * seconds);
  speed = (speed - scrollPull * rest * seconds) * fade;
  distance = (distance + rest * seconds) * fade;
  if (std::abs(distance) > 0.5f || std::abs(speed) > scrollSlowest) return;
  distance = speed = 0;
}
}  // namespace

// --- Position

Vec2 ScrollView::Offset() const {
  if (!content || !content->Parent()) return {};
  Rect own = content->LocalRect(), room = Viewport().LocalRect();
  Vec2 place = content->LocalPosition(), scale = content->Scale();
  return {place.x + own.Left() * scale.x - room.Left(), place.y + own.Top() * scale.y - room.Top()};
}

Vec2 ScrollView::Range() const {
  if (!content || !content->Parent()) return {};
  Vec2 larger = content->Size() * content->Scale() - Viewport().Size();
  return {larger.x > 0.5f ? larger.x : 0, larger.y > 0.5f ? larger.y : 0};
}

Vec2 ScrollView::EnabledScrollRange() const { return Range() * Vec2(horizontal, vertical); }
bool ScrollView::CanScroll() const { return EnabledScrollRange() != Vec2(); }
bool ScrollView::IsGliding() const { return !*dragging && !goal && speed.Length() > scrollTooQuickToAim; }

// Clamps the offset to where the content can scroll. Axes that are switched off keep their current offset.
Vec2 ScrollView::Within(Vec2 offset) const {
  Vec2 range = Range(), now = Offset();
  return {horizontal ? std::clamp(offset.x, -range.x, 0.f) : now.x,
          vertical ? std::clamp(offset.y, 0.f, range.y) : now.y};
}

bool ScrollView::IsOutOfRange(Vec2 offset) const { return Distance(Within(offset), offset) > scrollRounding; }

void ScrollView::MoveTo(Vec2 offset) {
  if (!content || !content->Parent()) return;
  content->SetAnchoredPosition(content->AnchoredPosition() + offset - Offset());
  lastOffset = Offset();
}

Vec2 ScrollView::Position() const {
  Vec2 range = Range(), offset = Offset();
  return {range.x > 0 ? -offset.x / range.x : 0, range.y > 0 ? 1 - offset.y / range.y : 1};
}

void ScrollView::SetPosition(Vec2 fraction) {
  Vec2 range = Range(), offset = Offset();
  if (range.x > 0) offset.x = -std::clamp(fraction.x, 0.f, 1.f) * range.x;
  if (range.y > 0) offset.y = (1 - std::clamp(fraction.y, 0.f, 1.f)) * range.y;
  goal.reset();
  MoveTo(offset);
  lastContent = content;
  NotifyChange();
}

void ScrollView::Shift(Vec2 offset) {
  grabbedOffset += offset;
  if (goal) *goal += offset;
  MoveTo(Offset() + offset);
}

void ScrollView::NotifyChange() {
  if (telling || Position() == told) return;
  telling = true;
  onChange.Call(Position());
  telling = false;
  told = Position();
}

// --- Dragging

void ScrollView::Awake() {
  drag = object->GetOrAdd<ScrollDrag>();
  drag->view = this;
  speed = {};
  goal.reset();
  telling = false;
  told = Position();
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

void ScrollView::BeginDrag(const PointerEvent& event) {
  // If this view can't scroll in the direction of the drag, hand the drag over to an outer scroll view that can.
  Vec2 way = event.position - event.pressPosition;
  bool sideways = std::abs(way.x) > std::abs(way.y);
  auto canUse = [&](const ScrollView& view) {
    return (sideways ? view.EnabledScrollRange().x : view.EnabledScrollRange().y) > 0;
  };
  if (!canUse(*this))
    for (SceneObject* above = object->Parent(); above; above = above->Parent())
      if (auto outer = above->Get<ScrollView>(); outer && outer->IsActiveAndEnabled() && canUse(*outer))
        return event.TransferGestureTo(above);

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
  Vec2 wanted = grabbedOffset + Viewport().CanvasToLocal(event.position) - grabPosition;
  Vec2 within = Within(wanted), beyond = wanted - within, size = Viewport().Size(), movable = EnabledScrollRange();
  Vec2 before = lastOffset;  // MoveTo changes it, but the speed is measured once per frame
  MoveTo(within +
         Vec2(movable.x > 0 ? RubberBand(beyond.x, size.x) : 0, movable.y > 0 ? RubberBand(beyond.y, size.y) : 0));
  lastOffset = before;
}

void ScrollView::EndDrag() {
  if (!*dragging) return;
  dragging = false;
  // The last movement arrives in the frame in which the finger lifts. On a slow device, that can be the whole flick.
  if (const Vec2 way = Offset() - lastOffset; way != Vec2() && Clock::DeltaTime() > 0)
    speed = FingerVelocity(speed, way, float(Clock::DeltaTime()));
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
  SceneObject& track = *scrollBar->Parent();
  Vec2 corner = track.CanvasToLocal(finger) - track.LocalRect().Position() - barGrabPosition;
  Vec2 room = track.Size() - scrollBar->Size();
  Stop();
  if (vertical && room.y > 0) SetVerticalPosition(corner.y / room.y);
  if (!vertical && room.x > 0) SetHorizontalPosition(corner.x / room.x);
}

void ScrollView::Update() {
  Vec2 wheel = Input::WheelDelta();
  if (wheel == Vec2() || !CanScroll() || *dragging) return;
  auto hit = Input::TopmostObjectAt(Input::PointerPosition());
  for (SceneObject* at = hit.Get(); at != object.Get(); at = at->Parent()) {
    if (!at) return;
    if (auto inner = at->Get<ScrollView>(); inner && inner->IsActiveAndEnabled() && inner->CanScroll()) return;
  }
  if (!vertical) wheel = {wheel.x - wheel.y, 0};
  GlideTo(Within(goal.value_or(Offset()) + Vec2(-wheel.x, -wheel.y) * scrollWheelStep));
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
  Vec2 offset = Offset();
  if (*dragging) {
    if (!Input::IsFingerDown()) return EndDrag();  // another object has taken over the gesture
    speed = FingerVelocity(speed, offset - lastOffset, seconds);
    lastOffset = offset;
    return;
  }
  bool movedByOthers = Distance(offset, lastOffset) > 0.5f;
  if (movedByOthers || (!goal && IsTouched())) Stop();
  speed = speed * Vec2(horizontal, vertical);
  Vec2 rest = goal.value_or(Within(offset)), distance = offset - rest;
  auto step = [&](float& distance, float& speed) {
    if (goal || std::abs(distance) > scrollRounding) return SpringToZero(distance, speed, seconds);
    speed *= std::exp(-scrollFriction * seconds);
    distance += speed * seconds;
    if (std::abs(speed) < scrollSlowest) speed = 0;
  };
  step(distance.x, speed.x);
  step(distance.y, speed.y);
  MoveTo(rest + distance);
  if (goal && distance == Vec2() && speed == Vec2()) goal.reset();
}

void ScrollView::LateUpdate() {
  if (object->needsLayout) LayoutNow(*object);  // the content may have grown
  if (!*dragging) drag->SetEnabled(CanScroll());
  ClampContent();
  if (!*moving) Rest();
  NotifyChange();
  UpdateScrollBar();
}

// Moves the content back into range after it was replaced or resized.
void ScrollView::ClampContent() {
  if (content != lastContent) {
    lastContent = content;
    Stop();
    MoveTo(Within({}));
  }
  Vec2 range = Range();
  if (range == lastRange) return;
  lastRange = range;
  if (!*dragging && IsOutOfRange(Offset())) MoveTo(Within(Offset()));
}

void ScrollView::UpdateScrollBar() {
  if (!scrollBar || !content) return;
  Vec2 range = Range(), seen = Viewport().Size(), position = Position();
  float all = vertical ? range.y : range.x;
  scrollBar->SetActive(all > 0);
  scrollBar->Parent()->SetActive(all > 0);
  if (all <= 0) return;
  float part = std::max(0.1f, vertical ? seen.y / (seen.y + all) : seen.x / (seen.x + all));
  float low = std::clamp(vertical ? position.y : position.x, 0.f, 1.f) * (1 - part);
  if (vertical) scrollBar->SetAnchors({0, low}, {1, low + part});
  else scrollBar->SetAnchors({low, 0}, {low + part, 1});
  scrollBar->SetOffsetsFromAnchors({});
}
