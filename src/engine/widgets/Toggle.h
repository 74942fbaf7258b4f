// A switch that is on or off, either on its own or as part of a group.
//
//   <toggle name="sound" size="152 84" on="yes" change="OnSoundChanged"> <image name="mark" …/> </toggle>
//   <object component="ToggleGroup"> <toggle/> <toggle/> </object>
#pragma once

#include "engine/widgets/Pressable.h"

class ToggleGroup;

class Toggle : public Pressable, public HandlesPointerClick {
 public:
  Event<bool> onChange;

  bool IsOn() const { return on; }
  void SetOn(bool value) { Switch(value, false); }  // doesn't call this toggle's onChange
  void Choose(bool value) { Switch(value, true); }  // as if the child had switched it
  void Press();                                     // as if the child had pressed it, even if it is disabled
  // By default, the group is the nearest one above.
  void SetGroup(const Ref<ToggleGroup>& group);

  void Awake() override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(on, mark, onChange)
  ACTIONS(SetOn, Choose, Press)

 private:
  friend class ToggleGroup;
  bool on = false;
  OptionalRef<SceneObject> mark;  // shown while it is on
  Ref<ToggleGroup> group;

  void Switch(bool value, bool notify);
};

// At most one of its toggles is on. If a toggle goes off because another one goes on, its onChange is called.
class ToggleGroup : public Component {
 public:
  bool allowsSwitchOff = false;  // the child can switch off the one that is on

  FIELDS(allowsSwitchOff)

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles;

  void Join(Toggle& toggle);
  void Leave(Toggle& toggle);
  void SwitchOffOthers(const Toggle& chosen);
};
