#include "engine/input/Pointer.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/input/CancelledTouches.h"
#include "engine/input/InputParts.h"
#include "engine/input/PointerGesture.h"

namespace {
std::array<PointerGesture, 2> gestures;
PointerGesture* latest = &gestures[0];  // of the most recently active finger
bool secondFingerAllowed = false;
Vec2 wheel, pendingWheel;

// Returns null unless the finger is down or just lifting.
PointerGesture* GestureOf(int finger) {
  for (PointerGesture& gesture : gestures)
    if (!gesture.IsOver() && gesture.finger == finger) return &gesture;
  return nullptr;
}

// A new finger takes over from one that only rests on the screen, because children hold the tablet with a thumb there.
// It also takes over from one on a key, because when children type with both thumbs, they press the next key before
// they release the last one.
void LiftReplaceableFingers() {
  for (PointerGesture& gesture : gestures)
    if (gesture.CanBeReplaced()) gesture.GiveWay();
}

// Returns the gesture for a new finger, or null if the finger doesn't count. May end another finger's gesture.
PointerGesture* MakeGestureAvailable() {
  if (!secondFingerAllowed) LiftReplaceableFingers();
  if (Input::IsFingerDown() && !secondFingerAllowed) return nullptr;
  const auto available = std::ranges::find(gestures, false, &PointerGesture::IsDown);
  return available == gestures.end() ? nullptr : &*available;
}

// Returns the finger's gesture, or the latest gesture if the finger has already lifted.
PointerGesture& LastGestureOf(int finger) {
  PointerGesture* gesture = GestureOf(finger);
  return gesture ? *gesture : *latest;
}

void SetFingerPosition(PointerGesture& gesture, int finger, Vec2 position) {
  latest = &gesture;
  gesture.finger = finger;
  gesture.position = position;
}

// Called when a finger lifts, because another one may still be down.
void SelectPressedGesture() {
  for (PointerGesture& gesture : gestures)
    if (gesture.IsDown()) latest = &gesture;
}
}  // namespace

void InputParts::UpdatePointer() {
  wheel = std::exchange(pendingWheel, {});
  for (PointerGesture& gesture : gestures)
    if (gesture.IsDown()) gesture.Update();
}

void InputParts::ResetPointer() {
  gestures = {};
  latest = &gestures[0];
  secondFingerAllowed = false;
  wheel = pendingWheel = {};
}

void Input::AllowSecondFinger(bool allowed) { secondFingerAllowed = allowed; }

void Input::ReportPointerMoved(int finger, Vec2 position) {
  // While nothing is pressed, the first gesture keeps track of the mouse.
  const bool isHovering = finger == mouse && !IsFingerDown();
  PointerGesture* gesture = isHovering ? &gestures[0] : GestureOf(finger);
  if (!gesture) return;  // this finger doesn't count
  SetFingerPosition(*gesture, finger, position);
  gesture->Move();
}

void Input::ReportPointerPressed(int finger, Vec2 position) {
  const bool isAlreadyDown = GestureOf(finger) != nullptr;
  if (isAlreadyDown) return;
  PointerGesture* gesture = MakeGestureAvailable();
  if (!gesture || IgnoresPressAt(position)) return;
  SetFingerPosition(*gesture, finger, position);
  gesture->Press();
}

void Input::ReportPointerReleased(int finger, Vec2 position) {
  PointerGesture* gesture = GestureOf(finger);
  if (!gesture || !gesture->IsDown()) return;
  if (position != gesture->position) ReportPointerMoved(finger, position);
  latest = gesture;
  gesture->Lift();
  SelectPressedGesture();
}

void Input::ReportPointerCancelled(int finger) {
  PointerGesture* gesture = GestureOf(finger);
  if (!gesture || !gesture->IsDown()) return;
  latest = gesture;
  gesture->Cancel();
  SelectPressedGesture();
}

void Input::ReportWheelTurned(Vec2 notches) { pendingWheel += notches; }

Vec2 Input::PointerPosition() { return latest->position; }
bool Input::IsFingerDown() { return std::ranges::any_of(gestures, &PointerGesture::IsDown); }
Vec2 Input::WheelDelta() { return wheel; }

void PointerEvent::TransferGestureTo(const Ref<SceneObject>& newHandler) const {
  LastGestureOf(finger).TransferTo(newHandler);
}
void PointerEvent::CancelDrag() const { LastGestureOf(finger).CancelDrag(); }
