// Whoever has no hand free for the screen plays by the keyboard: Tab and the arrows lead a ring from one thing that can
// be pressed to the next, Space and Return press it. It stands first in a scene, so that it hears of keys before others
// do:
//
//   <use template="ui/KeyboardFinger" startFrom="answers"/>
//
// While something is typed, on a keypad or a keyboard of the screen, its keys are its own: Escape calls the ring then,
// and sends it away again. A touch hides it, and so does a dialog that opens over it. Return calls it to what answers a
// dialog, or "Are you sure?".
#pragma once

#include <vector>

#include "engine/input/DeviceKeyboard.h"
#include "engine/input/Keys.h"
#include "engine/objects/Component.h"

class KeyboardFinger : public Component {
 public:
  Ref<SceneObject> ring;
  Optional<SceneObject> startFrom;  // the ring appears on the first thing below this one, if there is any

  void Awake() override;
  void Update() override;
  void LateUpdate() override;  // follows what it lies around

  FIELDS(ring, startFrom)

 private:
  Ref<SceneObject> target;
  Key pressing = Key::None;
  double answersFrom = 0;  // Return hit again and again presses nothing before

  std::vector<Ref<SceneObject>> Pressables() const;  // as one reads them
  std::vector<Ref<ReplacesDeviceKeyboard>> KeysOnScreen() const;
  bool SomethingIsTyped() const;
  bool IsLeftByTyping() const;
  Ref<SceneObject> ExpectedAnswer() const;
  void CallToAnswer();
  void Step(int direction);
  void Move(Vec2 direction);
  void FollowPress();
  void Aim(Ref<SceneObject> newTarget);
};
