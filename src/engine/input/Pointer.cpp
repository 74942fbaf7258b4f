#include "engine/input/Pointer.h"

#include <limits>
#include <utility>

#include "engine/input/CancelledTouches.h"
#include "engine/input/DeviceKeyboard.h"
#include "engine/input/InputParts.h"
#include "engine/input/SecondTap.h"
#include "engine/objects/Guard.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"

COMPONENT(PointerEvents)
ATTRIBUTE(enter, "PointerEvents")
ATTRIBUTE(exit, "PointerEvents")
ATTRIBUTE(down, "PointerEvents")
ATTRIBUTE(up, "PointerEvents")
ATTRIBUTE(click, "PointerEvents")
ATTRIBUTE(beginDrag, "PointerEvents")
ATTRIBUTE(drag, "PointerEvents")
ATTRIBUTE(endDrag, "PointerEvents")

namespace {
constexpr float minDragDistance = 10;  // canvas units; a tablet has seven to ten per millimetre
constexpr float awayFromEverything = std::numeric_limits<float>::infinity();

// --- Finding handlers

// Returns whether the component handles this kind of event, and sends it the event unless `event` is null.
template <class Interface>
bool Deliver(Component& component, const PointerEvent* event, void (Interface::*operation)(const PointerEvent&)) {
  auto* handler = dynamic_cast<Interface*>(&component);
  if (handler && event) (handler->*operation)(*event);
  return handler;
}

bool Deliver(Component& component, PointerKind kind, const PointerEvent* event) {
  if (auto* events = dynamic_cast<PointerEvents*>(&component)) {
    const bool hasListener = !events->Of(kind).Empty();
    if (hasListener && event) events->Of(kind).Call(*event);
    return hasListener;
  }
  switch (kind) {
    case PointerKind::Enter: return Deliver(component, event, &HandlesPointerEnter::OnPointerEnter);
    case PointerKind::Exit: return Deliver(component, event, &HandlesPointerExit::OnPointerExit);
    case PointerKind::Down: return Deliver(component, event, &HandlesPointerDown::OnPointerDown);
    case PointerKind::Up: return Deliver(component, event, &HandlesPointerUp::OnPointerUp);
    case PointerKind::Click: return Deliver(component, event, &HandlesPointerClick::OnPointerClick);
    case PointerKind::BeginDrag: return Deliver(component, event, &HandlesBeginDrag::OnBeginDrag);
    case PointerKind::Drag: return Deliver(component, event, &HandlesDrag::OnDrag);
    case PointerKind::EndDrag: return Deliver(component, event, &HandlesEndDrag::OnEndDrag);
  }
  return false;
}

using Kinds = std::initializer_list<PointerKind>;
constexpr Kinds dragKinds = {PointerKind::BeginDrag, PointerKind::Drag, PointerKind::EndDrag};
constexpr Kinds holderKinds = {PointerKind::Down, PointerKind::Up, PointerKind::BeginDrag, PointerKind::Drag,
                               PointerKind::EndDrag};

bool HandlesAny(Component& component, Kinds kinds) {
  return std::ranges::any_of(kinds, [&](PointerKind kind) { return Deliver(component, kind, /*event=*/nullptr); });
}

Ref<SceneObject> FindHandlerUpwards(const Ref<SceneObject>& from, Kinds kinds) {
  for (SceneObject* object = from.Get(); object; object = object->Parent()) {
    for (Component* component : object->Components())
      if (component->IsActiveAndEnabled() && HandlesAny(*component, kinds)) return object;
  }
  return {};
}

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
    if (!HandlesAny(*component, holderKinds)) continue;
    if (component->IsActiveAndEnabled()) return false;
    hasHandler = true;
  }
  return hasHandler;
}

// --- Gestures

void RememberTap(const Ref<SceneObject>& tapped, Vec2 position);

struct Gesture {
  int finger = 0;
  Vec2 position, pressPosition;
  float maxSlideDistance = 0;
  bool isDown = false, isDragging = false;
  bool isLifting = false;           // true while the up event is sent: the gesture can still be handed over then
  Ref<SceneObject> hit;             // the topmost object under the finger
  Ref<SceneObject> pressed;         // gets the up
  Ref<SceneObject> clicked;         // gets the click, if the finger lifts there
  Ref<SceneObject> dragged;         // gets the drag, if there is one
  Ref<SceneObject> entered, exits;  // the objects that got the enter event, and will get the exit event

  void Send(const Ref<SceneObject>& to, PointerKind kind) {
    if (!to) return;
    const PointerEvent event{.kind = kind,
                             .finger = finger,
                             .position = position,
                             .positionInWorldUnits = position / Stage::CanvasUnitsPerWorldUnit(),
                             .hit = hit,
                             .handler = to,
                             .isDragging = isDragging,
                             .pressPosition = pressPosition,
                             .maxSlideDistance = maxSlideDistance};
    for (const Ref<Component>& component : to->GetAll<Component>()) {
      if (component && component->IsActiveAndEnabled())
        CallAndLogErrors(*component, [&] { Deliver(*component, kind, &event); });
    }
  }

  // Looks for the two objects separately, because one may only handle enter events, and another only exit events.
  void Hover(const Ref<SceneObject>& newHit) {
    hit = newHit;
    const Ref<SceneObject> newExits = FindHandlerUpwards(hit, {PointerKind::Exit});
    const Ref<SceneObject> newEntered = FindHandlerUpwards(hit, {PointerKind::Enter});
    if (newExits != exits) {
      const Ref<SceneObject> exited = std::exchange(exits, newExits);
      Send(exited, PointerKind::Exit);
    }
    if (newEntered != entered) {
      entered = newEntered;
      Send(newEntered, PointerKind::Enter);
    }
  }

  void Press() {
    pressPosition = position;
    maxSlideDistance = 0;
    isDown = true;
    isDragging = false;

    const Ref<SceneObject> touched = Input::TopmostObjectAt(position);
    InputParts::ClearFocusUnlessPressed(touched.Get());
    ChooseTargets(touched);
    Hover(touched);
    Send(pressed, PointerKind::Down);
  }

  void ChooseTargets(const Ref<SceneObject>& touched) {
    pressed = FindHandlerUpwards(touched, {PointerKind::Down});
    if (!pressed) pressed = FindHandlerUpwards(touched, {PointerKind::Up});
    clicked = IsGliding(touched) ? nullptr : FindHandlerUpwards(touched, {PointerKind::Click});
    dragged = FindHandlerUpwards(touched, dragKinds);
  }

  void Move() {
    maxSlideDistance = std::max(maxSlideDistance, Distance(position, pressPosition));
    Hover(Input::TopmostObjectAt(position));
    DropInactiveTargets();
    if (!isDown || !dragged) return;
    if (!isDragging && maxSlideDistance >= DragThreshold()) BeginDrag();
    if (isDragging) Send(dragged, PointerKind::Drag);
  }

  float DragThreshold() const {
    const bool mayBeTap = clicked && clicked->IsInSubtreeOf(*dragged) && !Has<StartsDragsEarly>(*dragged);
    return mayBeTap ? PointerEvent::maxTapSlide : minDragDistance;
  }

  // From now on, the dragged object holds the gesture, and also gets the up when the finger lifts.
  void BeginDrag() {
    isDragging = true;
    clicked = nullptr;
    const Ref<SceneObject> pressedBefore = std::exchange(pressed, dragged);
    if (pressedBefore != dragged) Send(pressedBefore, PointerKind::Up);
    Send(dragged, PointerKind::BeginDrag);
  }

  void Lift() { LiftFrom(Input::TopmostObjectAt(position)); }

  void Cancel() {
    clicked = nullptr;
    maxSlideDistance = awayFromEverything;  // tells handlers that it was cancelled: see IsCancelled
    LiftFrom({});
  }

  void LiftFrom(const Ref<SceneObject>& lastHit) {
    hit = lastHit;
    DropInactiveTargets();
    isDown = false;
    isLifting = true;

    // A tap counts where the finger went down, even if it has since slid off a small button.
    const bool mayBeTap = maxSlideDistance < PointerEvent::maxTapSlide;
    const Vec2 clickPosition = mayBeTap ? pressPosition : position;
    const Ref<SceneObject> clickHit = Input::TopmostObjectAt(clickPosition);
    // A moving object may have left that place, but still be under the finger.
    const bool isClick = clicked && (clicked == FindHandlerUpwards(clickHit, {PointerKind::Click}) ||
                                     clicked == FindHandlerUpwards(hit, {PointerKind::Click}));
    Send(pressed, PointerKind::Up);
    isLifting = false;

    if (isClick && clicked) SendClick(clickPosition, clickHit);  // an up handler may have handed over the gesture
    if (isDragging) Send(dragged, PointerKind::EndDrag);
    isDragging = false;
    pressed = clicked = dragged = nullptr;

    if (finger == Input::mouse) return;  // the mouse is still over the object
    entered = nullptr;
    const Ref<SceneObject> exited = std::exchange(exits, {});
    Send(exited, PointerKind::Exit);
  }

  // The event has the click's position, which may not be where the finger lifted.
  void SendClick(Vec2 clickPosition, const Ref<SceneObject>& clickHit) {
    const Vec2 liftPosition = std::exchange(position, clickPosition);
    hit = clickHit;
    RememberTap(clicked, position);
    Send(clicked, PointerKind::Click);
    position = liftPosition;
  }

  // An object that is destroyed or switched off gets no more of the gesture, even if it is switched on again.
  void DropInactiveTargets() {
    if (pressed && IsOff(*pressed)) pressed = nullptr;
    if (dragged && IsOff(*dragged)) dragged = nullptr;
    const bool stillTakesClicks = clicked && FindHandlerUpwards(clicked, {PointerKind::Click}) == clicked;
    if (!stillTakesClicks) clicked = nullptr;
    if (!dragged) isDragging = false;
  }

  // Returns true if the finger is on empty space, or on a list without scrolling it.
  bool IsIdle() const {
    const bool couldOnlyScroll = !dragged || Has<HasInertia>(*dragged);
    return isDown && !isDragging && !pressed && !clicked && couldOnlyScroll;
  }

  // Returns true if the finger is on a key of the app's own keyboard.
  bool HoldsKey() const {
    if (!isDown) return false;
    for (const SceneObject* object = clicked.Get(); object; object = object->Parent())
      if (Has<ReplacesDeviceKeyboard>(*object)) return true;
    return false;
  }

  void TransferTo(const Ref<SceneObject>& to) {
    const bool isOver = !isDown && !isLifting;
    const bool alreadyHasIt = pressed == to && dragged == to;
    if (isOver || !to || alreadyHasIt) return;

    pressed = dragged = to;
    clicked = nullptr;
    if (isDragging) Send(to, PointerKind::BeginDrag);
  }

  void CancelDrag() {
    dragged = clicked = nullptr;
    isDragging = false;
  }
};

std::array<Gesture, 2> gestures;
Gesture* latest = &gestures[0];  // of the most recently active finger
bool secondFingerAllowed = false;
Vec2 wheel, pendingWheel;

struct IgnoredPresses {
  InputParts::Pause pause;
  Ref<SceneObject> exempt;
};
std::vector<IgnoredPresses> ignoredPresses;

struct SecondTap {
  static constexpr double maxSeconds = 0.45;
  static constexpr float maxDistance = 48;  // canvas units
  InputParts::Pause pause;
  Vec2 firstPosition;
  Ref<SceneObject> only;  // null: any object

  void ExpectAt(Vec2 position, const Ref<SceneObject>& on = {}) {
    firstPosition = position;
    only = on;
    pause = {};
    pause.Begin(maxSeconds);
  }
  bool MayBeAt(Vec2 position) const {
    if (!pause.IsOn() || Distance(position, firstPosition) >= maxDistance) return false;
    if (!only) return true;
    const Ref<SceneObject> hit = Input::TopmostObjectAt(position);
    return hit && hit->IsInSubtreeOf(*only);
  }
} secondTap;

// Ignores a second tap if it would hit an object that has just replaced the object of the first tap.
struct LastTap : SecondTap {
  Ref<SceneObject> tapped;

  static Ref<SceneObject> FindHandlerAt(Vec2 position) {
    return FindHandlerUpwards(Input::TopmostObjectAt(position), {PointerKind::Click, PointerKind::Down});
  }
  // If the tapped object is still in its place, the finger has only moved on to a neighbour, and the tap counts.
  bool WouldHitAnother(Vec2 position) const {
    return MayBeAt(position) && FindHandlerAt(position) != tapped && FindHandlerAt(firstPosition) != tapped;
  }
} lastTap;

void RememberTap(const Ref<SceneObject>& tapped, Vec2 position) {
  lastTap.tapped = tapped;
  lastTap.ExpectAt(position);
}

// Returns null unless the finger is down or just lifting.
Gesture* GestureOf(int finger) {
  for (Gesture& gesture : gestures)
    if ((gesture.isDown || gesture.isLifting) && gesture.finger == finger) return &gesture;
  return nullptr;
}

// A new finger takes over from one that only rests on the screen, because children hold the tablet with a thumb there.
// It also takes over from one on a key, because when children type with both thumbs, they press the next key before
// they release the last one.
void LiftReplaceableFingers() {
  for (Gesture& gesture : gestures) {
    const bool canBeReplaced = gesture.IsIdle() || gesture.HoldsKey();
    if (canBeReplaced) gesture.Lift();
  }
}

// Returns the gesture for a new finger, or null if the finger doesn't count. May end another finger's gesture.
Gesture* MakeGestureAvailable() {
  if (!secondFingerAllowed) LiftReplaceableFingers();
  if (Input::IsFingerDown() && !secondFingerAllowed) return nullptr;
  const auto available = std::ranges::find(gestures, false, &Gesture::isDown);
  return available == gestures.end() ? nullptr : &*available;
}

// Returns the finger's gesture, or the latest gesture if the finger has already lifted.
Gesture& LastGestureOf(int finger) {
  Gesture* gesture = GestureOf(finger);
  return gesture ? *gesture : *latest;
}

void SetFingerPosition(Gesture& gesture, int finger, Vec2 position) {
  latest = &gesture;
  gesture.finger = finger;
  gesture.position = position;
}

// Called when a finger lifts, because another one may still be down.
void SelectPressedGesture() {
  for (Gesture& gesture : gestures)
    if (gesture.isDown) latest = &gesture;
}
}  // namespace

void InputParts::AdvanceIgnorePressTimers(double seconds) {
  secondTap.pause.Pass(seconds);
  lastTap.pause.Pass(seconds);
  for (IgnoredPresses& ignored : ignoredPresses) ignored.pause.Pass(seconds);
  std::erase_if(ignoredPresses, [](const IgnoredPresses& ignored) { return !ignored.pause.IsOn(); });
}

void InputParts::UpdatePointer() {
  wheel = std::exchange(pendingWheel, {});
  for (Gesture& gesture : gestures) {
    if (!gesture.isDown) continue;
    gesture.DropInactiveTargets();
    gesture.Hover(Input::TopmostObjectAt(gesture.position));  // objects may move under a resting finger
  }
}

void InputParts::ResetPointer() {
  gestures = {};
  latest = &gestures[0];
  secondFingerAllowed = false;
  wheel = pendingWheel = {};
  ignoredPresses.clear();
  secondTap = {};
  lastTap = {};
}

void Input::AllowSecondFinger(bool allowed) { secondFingerAllowed = allowed; }

void Input::IgnorePressesFor(double seconds, const Ref<SceneObject>& exempt) {
  ignoredPresses.push_back({{}, exempt});
  ignoredPresses.back().pause.Begin(seconds);
}

void Input::IgnoreSecondTap() { secondTap.ExpectAt(PointerPosition()); }
void Input::IgnoreSecondTapOn(const Ref<SceneObject>& object) { secondTap.ExpectAt(PointerPosition(), object); }

bool Input::IgnoresPressAt(Vec2 position) {
  if (secondTap.MayBeAt(position) || lastTap.WouldHitAnother(position)) return true;
  if (ignoredPresses.empty()) return false;

  const Ref<SceneObject> hit = TopmostObjectAt(position);
  return std::ranges::any_of(ignoredPresses, [&](const IgnoredPresses& ignored) {
    const bool isExempt = hit && ignored.exempt && hit->IsInSubtreeOf(*ignored.exempt);
    return ignored.pause.IsOn() && !isExempt;
  });
}

void Input::ReportPointerMoved(int finger, Vec2 position) {
  // While nothing is pressed, the first gesture keeps track of the mouse.
  Gesture* gesture = IsFingerDown() ? GestureOf(finger) : &gestures[0];
  if (!gesture) return;  // this finger doesn't count
  SetFingerPosition(*gesture, finger, position);
  if (gesture->isDown || finger == mouse) gesture->Move();
}

void Input::ReportPointerPressed(int finger, Vec2 position) {
  const bool isAlreadyDown = GestureOf(finger) != nullptr;
  if (isAlreadyDown) return;
  Gesture* gesture = MakeGestureAvailable();
  if (!gesture || IgnoresPressAt(position)) return;
  SetFingerPosition(*gesture, finger, position);
  gesture->Press();
}

void Input::ReportPointerReleased(int finger, Vec2 position) {
  Gesture* gesture = GestureOf(finger);
  if (!gesture || !gesture->isDown) return;
  if (position != gesture->position) ReportPointerMoved(finger, position);
  latest = gesture;
  gesture->Lift();
  SelectPressedGesture();
}

void Input::ReportPointerCancelled(int finger) {
  Gesture* gesture = GestureOf(finger);
  if (!gesture || !gesture->isDown) return;
  latest = gesture;
  gesture->Cancel();
  SelectPressedGesture();
}

bool Input::IsCancelled(const PointerEvent& event) { return event.maxSlideDistance == awayFromEverything; }

void Input::ReportWheelTurned(Vec2 notches) { pendingWheel += notches; }

Vec2 Input::PointerPosition() { return latest->position; }
bool Input::IsFingerDown() { return std::ranges::any_of(gestures, &Gesture::isDown); }
Vec2 Input::WheelDelta() { return wheel; }
void Input::TransferGestureTo(const Ref<SceneObject>& newHandler) { latest->TransferTo(newHandler); }

void PointerEvent::TransferGestureTo(const Ref<SceneObject>& newHandler) const {
  LastGestureOf(finger).TransferTo(newHandler);
}
void PointerEvent::CancelDrag() const { LastGestureOf(finger).CancelDrag(); }

Event<const PointerEvent&>& PointerEvents::Of(PointerKind kind) {
  switch (kind) {
    case PointerKind::Enter: return onEnter;
    case PointerKind::Exit: return onExit;
    case PointerKind::Down: return onDown;
    case PointerKind::Up: return onUp;
    case PointerKind::Click: return onClick;
    case PointerKind::BeginDrag: return onBeginDrag;
    case PointerKind::Drag: return onDrag;
    case PointerKind::EndDrag: break;
  }
  return onEndDrag;
}

ListenerId ListenToPointer(SceneObject& object, PointerKind kind, EngineObject* owner,
                           std::function<void(const PointerEvent&)> listener) {
  return object.GetOrAdd<PointerEvents>()->Of(kind).Add(owner, std::move(listener));
}
