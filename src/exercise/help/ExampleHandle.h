// The handles in the corners of the worked example. Each is a child of the frame, and stays as large as a finger
// whatever the frame's scale.
#pragma once

#include "engine/input/Pointer.h"

class ExerciseManager;

class ExampleHandle : public Component, public HandlesBeginDrag, public HandlesDrag {
 public:
  Ref<ExerciseManager> exerciseManager;
  Ref<SceneObject> knob;  // as large as a finger
  Ref<SceneObject> disc;  // what is seen of it

  void LateUpdate() override;

  FIELDS(exerciseManager, knob, disc)

 protected:
  SceneObject& Frame() const { return *object->Parent(); }
  // The same place for the middle of a frame of this scale, or one higher up, where the drawer's tab hides no handle.
  Vec2 ClearOfTab(Vec2 middle, float scale) const;
};

// Moves the frame about the screen.
class ExampleAreaDragger : public ExampleHandle {
 public:
  void EnableInput(bool enabled) { enableInput = enabled; }

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

 private:
  bool enableInput = true;
  Vec2 dragOffset;  // from the finger to the middle of the frame

  Vec2 InScreenBounds(Vec2 middle) const;
};
