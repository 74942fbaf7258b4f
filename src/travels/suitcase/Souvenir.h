// A souvenir from the suitcase. The child takes it out and throws it, and on the table, it plays its animation.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/physics/RigidBody.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "travels/World.h"

class SouvenirAnimation;
class SouvenirSlot;

class Souvenir : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesPointerUp {
 public:
  SouvenirInformation data;
  Ref<Image> picture;
  Ref<RigidBody> souvenirRigidbody;
  Ref<SceneObject> souvenirsOutOfSuitcase, foreground, animationCanvas;  // the suitcase's layers
  Ref<SouvenirAnimation> souvenirAnimation;
  Ref<SouvenirSlot> positionInSuitcase;

  void InitialiseInSlot();  // makes the current position the one to which it returns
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
  Vec2 suitcasePosition, suitcaseScale;  // relative to the slot
  Vec2 dragOffset;                       // in world units
  Vec2 lastPosition;                     // in world units, at `prevTime`; for the speed of a throw
  double prevTime = 0;
  bool isHeld = false;
  Tween turningUpright;

  void ListenToContacts();
  void AnimateToSuitcase();
  void Throw();
  void MoveToTableCentre();
  void OnLanded();
};

// A souvenir's place in the suitcase.
class SouvenirSlot : public Component {
 public:
  Ref<Souvenir> souvenir;
  Ref<SceneObject> blank;  // the button that sells the souvenir, with its shadow and price tag
  Ref<Image> shadow;
  Ref<SceneObject> tag;
  Ref<Image> emblem;  // of the country, on the tag
  Ref<Text> price;

  FIELDS(souvenir, blank, shadow, tag, emblem, price)
};
