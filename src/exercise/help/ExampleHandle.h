// A handle in a corner of the worked example. It's a child of the frame, but always stays large enough for a finger.
#pragma once

#include "engine/input/Pointer.h"

class ExerciseManager;

class ExampleHandle : public Component, public HandlesBeginDrag, public HandlesDrag {
 public:
  Ref<ExerciseManager> exerciseManager;
  Ref<SceneObject> knob;  // as large as a finger
  Ref<SceneObject> disc;  // its visible part

  void LateUpdate() override;

  FIELDS(exerciseManager, knob, disc)

 protected:
  SceneObject& Frame() const { return *object->Parent(); }
  // Returns where to put the centre of a frame of this scale. That's `middle`, or if the drawer's tab would hide a
  // handle there, a point above it.
  Vec2 PositionClearOfTab(Vec2 middle, float scale) const;
};

// Moves the frame around the screen.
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
