// Lets children do exercises by keyboard if they can't use a mouse or touch screen. Tab and the arrow keys move a ring
// from one button to the next, and Space and Return press that button. The ring must come first in its scene, so that
// it gets the keys before anything else:
//
//   <use template="ui/KeyboardNavigation" startFrom="answers"/>
//
// While the child is typing, in a field or with an on-screen keypad or keyboard, the keys are for typing. Escape then
// shows the ring, and hides it again. A touch hides it, too, and so does a dialog that opens over it. If a dialog or
// "Are you sure?" is open, Return moves the ring to the expected answer.
#pragma once

#include <vector>

#include "engine/input/DeviceKeyboard.h"
#include "engine/input/Keys.h"
#include "engine/objects/Component.h"

class KeyboardNavigation : public Component {
 public:
  Ref<SceneObject> ring;
  OptionalRef<SceneObject> startFrom;  // if possible, the ring first appears on a button inside this object

  void Awake() override;
  void Update() override;
  void LateUpdate() override;  // keeps the ring around its target

  FIELDS(ring, startFrom)

 private:
  Ref<SceneObject> target;
  Key pressing = Key::None;
  double returnIgnoredUntil = 0;  // until then, presses are ignored, because many children hit Return repeatedly

  std::vector<Ref<SceneObject>> FocusableObjects() const;  // in reading order
  std::vector<Ref<ReplacesDeviceKeyboard>> OnScreenKeyboards() const;
  bool IsTextInputActive() const;
  bool ShouldHideForTyping() const;
  Ref<SceneObject> DefaultButton() const;
  void FocusDefaultButtonOnReturn();
  void ToggleRing();
  void Step(int direction);
  void Move(Vec2 direction);
  void MoveWithArrowKeys();
  void PressTargetWithKeys();
  void EndPressIfKeyReleased();
  void FocusOn(Ref<SceneObject> newTarget);
};
