// A tool in the pet's room. It hangs on the wall, can be thrown around, and returns if it's dropped near its hook.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/input/Pointer.h"
#include "engine/physics/Collider.h"
#include "engine/tasks/Task.h"
#include "rewards/pets/things/Thrown.h"

class PetScene;

class Tool : public Component,
             public HandlesPointerDown,
             public HandlesBeginDrag,
             public HandlesDrag,
             public HandlesEndDrag {
 public:
  static constexpr float maxSpeed = 1000;

  void Awake() override;
  void Start() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  void DropTool(bool setVelocity);
  Task<void> MoveToolIntoPosition();
  void PutInPosition();  // without an animation
  std::string Key() const { return "tool" + object->name; }

  Ref<PetScene> petScene;

 private:
  Ref<SceneObject> positionInScene;  // its parent in the layout file
  Ref<RigidBody> rigidBody2D;
  Ref<AudioSource> CurrentToolAudio;
  Vec2 DragOffset;
  Pets::VelocityTracker swing;
};
