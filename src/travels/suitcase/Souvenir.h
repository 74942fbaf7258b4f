// A thing from the suitcase: the child takes it out and throws it, and on the table it comes alive.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/physics/RigidBody.h"
#include "engine/tweens/Tween.h"
#include "travels/World.h"

class SouvenirAnimation;

class Souvenir : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesPointerUp {
 public:
  SouvenirInformation data;
  Ref<Image> picture;
  Ref<RigidBody> souvenirRigidbody;
  Ref<SceneObject> souvenirsOutOfSuitcase, foreground, animationCanvas;  // the suitcase's layers
  Ref<SouvenirAnimation> souvenirAnimation;
  Ref<SceneObject> positionInSuitcase;  // its slot

  void TakeSlot();  // where it stands now is its home
  void ReturnToSuitcase();
  void AnimationComplete();
  void TurnPhysicsOn();
  void TurnPhysicsOff();
  int CountCornersVisibleFrom() const;
  bool IsVisible() const { return CountCornersVisibleFrom() > 0; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(picture, souvenirRigidbody)

 private:
  Vec2 suitcasePosition, suitcaseScale;  // in the slot
  Vec2 dragOffset, lastPosition;         // in world units
  double prevTime = 0;
  bool isHeld = false;
  Tween turningUpright;

  void GlideHome();
  void Throw();
  void FetchBack();
  void Land();
};
