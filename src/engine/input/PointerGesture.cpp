#include "engine/input/PointerGesture.h"

#include <algorithm>
#include <utility>

#include "engine/input/CancelledTouches.h"
#include "engine/input/DeviceKeyboard.h"
#include "engine/input/InputParts.h"
#include "engine/input/PointerHandlers.h"
#include "engine/objects/Stage.h"

namespace {
constexpr float minDragDistance = 10;  // canvas units; a tablet has seven to ten per millimetre

constexpr PointerHandlers::Kinds dragKinds = {PointerKind::BeginDrag, PointerKind::Drag, PointerKind::EndDrag};
constexpr PointerHandlers::Kinds holderKinds = {PointerKind::Down, PointerKind::Up, PointerKind::BeginDrag,
                                                PointerKind::Drag, PointerKind::EndDrag};

template <class Mark>
bool Has(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](Component* component) { return dynamic_cast<Mark*>(component); });
}

// Returns true if the object is on something that glides, such as a list after a flick.
bool IsGliding(const Ref<SceneObject>& touched) {
  for (SceneObject* object = touched.Get(); object; object = object->Parent()) {
    for (Component* component : object->Components()) {
      auto* list = dynamic_cast<HasInertia*>(component);
      if (list && component->IsActiveAndEnabled() && list->IsGliding()) return true;
    }
  }
  return false;
}

// Returns true if the object is hidden, or if all its components that could hold a gesture are disabled. An object
// without any such component isn't off, because a gesture can be transferred to it.
bool IsOff(const SceneObject& object) {
  if (!object.IsActive()) return true;
  bool hasHandler = false;
  for (Component* component : object.Components()) {
    if (!PointerHandlers::HandlesAny(*component, holderKinds)) continue;
    if (component->IsActiveAndEnabled()) return false;
    hasHandler = true;
  }
  return hasHandler;
}

// Returns true if the object is as large as a background: a dialog's backdrop, or the sheet behind a question's pieces.
// On a 4:3 tablet, the sheet has less than half the height of the window, and on a phone, it doesn't reach the sides.
bool IsBackground(const SceneObject& object) {
  const Vec2 size = object.CanvasBounds().Size();
  const Vec2 window = Stage::Size();
  const float usualWidth = std::min(window.x, 1.6f * window.y);  // a phone is wider
  return size.x > 0.8f * usualWidth && size.y > 0.4f * window.y;
}
}  // namespace

void PointerGesture::Send(const Ref<SceneObject>& to, PointerKind kind) {
  if (!to) return;
  PointerHandlers::Call({.kind = kind,
                         .finger = finger,
                         .position = position,
                         .positionInWorldUnits = position / Stage::CanvasUnitsPerWorldUnit(),
                         .hit = hit,
                         .handler = to,
                         .isDragging = isDragging,
                         .pressPosition = pressPosition,
                         .maxSlideDistance = maxSlideDistance,
                         .isCancelled = isCancelled});
}

void PointerGesture::Update() {
  DropInactiveTargets();
  Hover(Input::TopmostObjectAt(position));  // objects may move under a resting finger
}

// Looks for the two objects separately, because one may only handle enter events, and another only exit events.
void PointerGesture::Hover(const Ref<SceneObject>& newHit) {
  hit = newHit;
  const Ref<SceneObject> newExits = PointerHandlers::FindUpwards(hit, {PointerKind::Exit});
  const Ref<SceneObject> newEntered = PointerHandlers::FindUpwards(hit, {PointerKind::Enter});
  if (newExits != exits) {
    const Ref<SceneObject> exited = std::exchange(exits, newExits);
    Send(exited, PointerKind::Exit);
  }
  if (newEntered != entered) {
    entered = newEntered;
    Send(newEntered, PointerKind::Enter);
  }
}

// An object that is destroyed or switched off gets no more of the gesture, even if it is switched on again.
void PointerGesture::DropInactiveTargets() {
  if (pressed && IsOff(*pressed)) pressed = nullptr;
  if (dragged && IsOff(*dragged)) dragged = nullptr;
  const bool stillTakesClicks = clicked && PointerHandlers::FindUpwards(clicked, {PointerKind::Click}) == clicked;
  if (!stillTakesClicks) clicked = nullptr;
  if (!dragged) isDragging = false;
}

// --- Pressing

void PointerGesture::Press() {
  pressPosition = position;
  maxSlideDistance = 0;
  isDown = true;
  isDragging = isCancelled = false;

  const Ref<SceneObject> touched = Input::TopmostObjectAt(position);
  InputParts::ClearFocusUnlessPressed(touched.Get());
  ChooseTargets(touched);
  Hover(touched);
  Send(pressed, PointerKind::Down);
}

void PointerGesture::ChooseTargets(const Ref<SceneObject>& touched) {
  pressed = PointerHandlers::FindUpwards(touched, {PointerKind::Down});
  if (!pressed) pressed = PointerHandlers::FindUpwards(touched, {PointerKind::Up});
  clicked = IsGliding(touched) ? nullptr : PointerHandlers::FindUpwards(touched, {PointerKind::Click});
  dragged = PointerHandlers::FindUpwards(touched, dragKinds);
}

// --- Dragging

void PointerGesture::Move() {
  maxSlideDistance = std::max(maxSlideDistance, Distance(position, pressPosition));
  Hover(Input::TopmostObjectAt(position));
  DropInactiveTargets();
  if (!isDown || !dragged) return;
  if (!isDragging && maxSlideDistance >= DragThreshold()) BeginDrag();
  if (isDragging) Send(dragged, PointerKind::Drag);
}

float PointerGesture::DragThreshold() const {
  const bool mayBeTap = clicked && clicked->IsInSubtreeOf(*dragged) && !Has<StartsDragsEarly>(*dragged);
  return mayBeTap ? PointerEvent::maxTapSlide : minDragDistance;
}

// From now on, the dragged object holds the gesture, and also gets the up when the finger lifts.
void PointerGesture::BeginDrag() {
  isDragging = true;
  clicked = nullptr;
  const Ref<SceneObject> pressedBefore = std::exchange(pressed, dragged);
  if (pressedBefore != dragged) Send(pressedBefore, PointerKind::Up);
  Send(dragged, PointerKind::BeginDrag);
}

void PointerGesture::TransferTo(const Ref<SceneObject>& newHandler) {
  const bool alreadyHasIt = pressed == newHandler && dragged == newHandler;
  if (IsOver() || !newHandler || alreadyHasIt) return;

  pressed = dragged = newHandler;
  clicked = nullptr;
  if (isDragging) Send(newHandler, PointerKind::BeginDrag);
}

void PointerGesture::CancelDrag() {
  dragged = clicked = nullptr;
  isDragging = false;
}

// --- Lifting

void PointerGesture::Lift() { LiftFrom(Input::TopmostObjectAt(position)); }

void PointerGesture::GiveWay() {
  if (IsIdle()) Cancel();  // or a thumb on a dialog's backdrop would close the dialog
  else Lift();
}

void PointerGesture::Cancel() {
  clicked = nullptr;
  isCancelled = true;
  LiftFrom({});
}

void PointerGesture::LiftFrom(const Ref<SceneObject>& lastHit) {
  hit = lastHit;
  DropInactiveTargets();
  isDown = false;
  isLifting = true;
  const std::optional<Click> click = FindClick();  // before an up handler changes the screen
  Send(pressed, PointerKind::Up);
  isLifting = false;

  if (click && clicked) SendClick(*click);  // unless an up handler has handed over the gesture
  if (isDragging) Send(dragged, PointerKind::EndDrag);
  isDragging = false;
  pressed = clicked = dragged = nullptr;
  const bool isStillThere = finger == Input::mouse;
  if (!isStillThere) StopHovering();
}

// Returns nothing if the finger has left the object that it pressed.
std::optional<PointerGesture::Click> PointerGesture::FindClick() const {
  if (!clicked) return {};
  // A tap counts where the finger went down, even if it has since slid off a small button.
  const bool mayBeTap = maxSlideDistance < PointerEvent::maxTapSlide;
  const Vec2 clickPosition = mayBeTap ? pressPosition : position;
  const Ref<SceneObject> clickHit = Input::TopmostObjectAt(clickPosition);
  // A moving object may have left that place, but still be under the finger.
  const bool isOnObject = clicked == PointerHandlers::FindUpwards(clickHit, {PointerKind::Click}) ||
                          clicked == PointerHandlers::FindUpwards(hit, {PointerKind::Click});
  if (!isOnObject) return {};
  return Click{clickPosition, clickHit};
}

// While the handlers run, `position` is where the click counts, because they may also ask for Input::PointerPosition.
void PointerGesture::SendClick(const Click& click) {
  const Vec2 liftPosition = std::exchange(position, click.position);
  hit = click.hit;
  InputParts::RememberTap(clicked, position);
  Send(clicked, PointerKind::Click);
  position = liftPosition;
}

void PointerGesture::StopHovering() {
  entered = nullptr;
  const Ref<SceneObject> exited = std::exchange(exits, {});
  Send(exited, PointerKind::Exit);
}

// --- Giving way to another finger

// Returns true if the finger is on empty space or a background, or on a list without scrolling it.
bool PointerGesture::IsIdle() const {
  const bool couldOnlyScroll = !dragged || Has<HasInertia>(*dragged);
  auto isAimedAt = [](const Ref<SceneObject>& target) { return target && !IsBackground(*target); };
  return isDown && !isDragging && !isAimedAt(pressed) && !isAimedAt(clicked) && couldOnlyScroll;
}

// Returns true if the finger is on a key of the app's own keyboard.
bool PointerGesture::HoldsKey() const {
  if (!isDown) return false;
  for (const SceneObject* object = clicked.Get(); object; object = object->Parent())
    if (Has<ReplacesDeviceKeyboard>(*object)) return true;
  return false;
}
